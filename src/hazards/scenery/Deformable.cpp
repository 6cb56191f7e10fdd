/*
 * Builds a banded strip once and then lets its bend trail the angle of a hinged stem. The angle is
 * followed in every frame but reaches the material only when the picture was seen.
 */
#include "hazards/scenery/Deformable.h"

#include "foundation/WMath.h"

COMPONENT(Deformable, Component, Tessellation, Amplitude, AngleLimit, Lerp, Filter, Renderer, Stem, Joint)

void SubdivideMesh(Mesh& mesh, int tessellation) {
    mesh.Clear();
    uint32_t bands = uint32_t(std::max(tessellation, 1));
    for (uint32_t row = 0; row <= bands; ++row)
        for (float side : {0.f, 1.f}) {
            Vector2 place(side, float(row) / float(bands));
            mesh.Vertices.emplace_back(place - 0.5f, 0);
            mesh.Coordinates.push_back(place);
        }
    std::vector<uint32_t>& triangles = mesh.Triangles[0];
    // Each row adds a left and a right vertex, so a band joins left and left + 1 to the next two:
    // with 8 bands the last uses 14 to 17.
    for (uint32_t left = 0; left < 2 * bands; left += 2)
        triangles.insert(triangles.end(), {left + 1, left, left + 2, left + 2, left + 3, left + 1});
    mesh.Changed();
}

void Deformable::OnStart() {
    SubdivideMesh(Filter->OwnMesh(), Tessellation);
    Renderer->OwnMaterial().SetFloat("_BendAngle", 0);  // now, and not in the frame that first shows it
    float atRest = WMath::ClampWrapAngleDeg(-Stem->Rotation());
    Joint->SetLowerLimit(atRest - AngleLimit);
    Joint->SetUpperLimit(atRest + AngleLimit);
}

void Deformable::OnFrame() {
    float wanted = WMath::ClampWrapAngleDeg(Stem->LocalRotation()) * DegreesToRadians * Amplitude;
    // The clamp stops a long frame from overshooting: Lerp 10 over 0.2 seconds gives 2, cut to 1.
    _currentAngle = std::lerp(_currentAngle, wanted, std::clamp(Lerp * Time::Delta(), 0.f, 1.f));
    if (Renderer->WasSeen()) Renderer->OwnMaterial().SetFloat("_BendAngle", _currentAngle);
}
