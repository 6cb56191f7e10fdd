#pragma once
#include "presentation/animation/FrameAnimationBase.h"

// A flipbook on a mesh. An empty frame hides the renderer.
class TextureAnimation : public FrameAnimationBase {
public:
    std::vector<std::shared_ptr<Texture>> Textures;

    // Shows its frames on this material instead of the object's own.
    void SetRendererAndMaterial(MeshRenderer* renderer, std::shared_ptr<Material> material);

protected:
    void GetComponents() override;
    int GetLength() const override { return int(Textures.size()); }
    void SetFrame(int index) override;

private:
    Ref<MeshRenderer> _renderer;
    std::shared_ptr<Material> _material;
};
