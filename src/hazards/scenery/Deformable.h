#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Makes the mesh an upright strip of size 1 about its middle, cut into so many bands, for a shader to bend.
void SubdivideMesh(Mesh& mesh, int tessellation);

// A picture that bends after a hinged stem, which the ball pushes aside.
class Deformable : public Component {
public:
    int Tessellation = 8;
    float Amplitude = 0.9f;      // share of the stem's angle that shows
    float AngleLimit = 90;       // of the stem, to either side
    float Lerp = 10;             // how quickly the picture follows, per second
    Ref<MeshRenderer> Filter;    // gets the strip
    Ref<MeshRenderer> Renderer;  // its material gets "_BendAngle"
    Ref<SceneObject> Stem;
    Ref<HingeJoint> Joint;

    void OnStart() override;
    void OnFrame() override;

private:
    float _currentAngle = 0;  // radians
};
