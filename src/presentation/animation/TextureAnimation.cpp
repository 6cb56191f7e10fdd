/*
 * Shows its frames as the main texture of a material, taken from the object's own renderer or
 * handed in beforehand.
 */
#include "presentation/animation/TextureAnimation.h"

COMPONENT(TextureAnimation, FrameAnimationBase, Textures)

void TextureAnimation::SetRendererAndMaterial(MeshRenderer* renderer, std::shared_ptr<Material> material) {
    _renderer = renderer;
    _material = std::move(material);
}

void TextureAnimation::GetComponents() {
    // A renderer from SetRendererAndMaterial is kept, and its material with it.
    if (_renderer) return;
    _renderer = Get<MeshRenderer>();
    if (!_renderer || Textures.empty()) return;
    _renderer->OwnMaterial();
    // Read after OwnMaterial, to get the material the renderer then holds.
    _material = _renderer->Material;
    _material->SetMainTexture(Textures[0]);
}

void TextureAnimation::SetFrame(int index) {
    if (!_renderer || index < 0 || index >= GetLength()) return;
    const auto& texture = Textures[size_t(index)];
    _renderer->SetEnabled(texture != nullptr);
    if (texture && _material) _material->SetMainTexture(texture);
}
