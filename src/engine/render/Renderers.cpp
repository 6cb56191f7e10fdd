#include "engine/render/Renderers.h"

#include "engine/render/GraphicsDevice.h"
#include "engine/render/RenderPass.h"

ENUMERATION(engine::DrawMode, Simple, Sliced, Tiled)
ENUMERATION(engine::SpriteRenderer::Masking, None, Inside, Outside)
COMPONENT(engine::Renderer, engine::Component, Material, Order, Tint)
COMPONENT(engine::SpriteRenderer, engine::Renderer, Sprite, Mode, Size, FlipX, FlipY, Mask)
COMPONENT(engine::MeshRenderer, engine::Renderer, Mesh, Materials)
COMPONENT(engine::SpriteMask, engine::Component, Sprite, FirstOrder, LastOrder)

namespace engine {

// ---- all renderers ------------------------------------------------------------------------------

void Renderer::OnEnabled() { RenderPass::Add(*this); }
void Renderer::OnDisabled() { RenderPass::Remove(*this); }
bool Renderer::WasSeen() const { return _seenInPicture == RenderPass::PictureNumber(); }

engine::Material& Renderer::OwnMaterial() {
    if (!Material)
        Material = engine::Material::Create("Sprite");
    else if (Material->_owner != Id())
        Material = Material->Copy();
    Material->_owner = Id();
    return *Material;
}

// A clone does not go on sharing what its original has for itself.
void Renderer::OnLoaded() {
    if (Material && Material->_owner && Material->_owner != Id()) OwnMaterial();
}

Rect Renderer::BoundsOf(Rect local) const {
    const Matrix& world = Node().WorldMatrix();
    Vector2 half = glm::abs(Vector2(world[0]) * local.Size.x) + glm::abs(Vector2(world[1]) * local.Size.y);
    return {Vector2(world * Vector4(local.Center(), 0, 1)) - half * 0.5f, half};
}

// ---- sprites -------------------------------------------------------------------------------------

Rect SpriteRenderer::Place() const {
    if (!Sprite) return {};
    Vector2 size = Mode == DrawMode::Simple ? Sprite->Size : Size;
    Vector2 pivot = Sprite->Pivot;
    if (FlipX) pivot.x = 1 - pivot.x;
    if (FlipY) pivot.y = 1 - pivot.y;
    return {-size * pivot, size};
}

Rect SpriteRenderer::Bounds() const { return BoundsOf(Place()); }

void SpriteRenderer::Draw(DrawList& list) {
    if (!Sprite) return;
    if (Mask != Masking::None) SpriteMask::Apply(list, Order, Mask);
    list.SetFrame(Node().DrawnMatrix());
    list.SetMaterial(Material);
    list.AddSprite(*Sprite, Place(), Tint, Mode, FlipX, FlipY);
    if (Mask != Masking::None) SpriteMask::Apply(list, Order, Masking::None);
}

// ---- masks ---------------------------------------------------------------------------------------

namespace {
std::vector<SpriteMask*> Masks;  // that are on
}

void SpriteMask::OnEnabled() { Masks.push_back(this); }
void SpriteMask::OnDisabled() { std::erase(Masks, this); }

void SpriteMask::Apply(DrawList& list, int order, SpriteRenderer::Masking masking) {
    using enum SpriteRenderer::Masking;
    list._mask = masking == None     ? GraphicsDevice::NoMask
                 : masking == Inside ? GraphicsDevice::InsideMask
                                     : GraphicsDevice::OutsideMask;
    if (masking == None) return;
    uint64_t number = 0;
    for (SpriteMask* mask : Masks)
        if (mask->FirstOrder <= order && order <= mask->LastOrder) number = number * 31 + mask->Id();
    if (list._maskNumber == number) return;

    list._maskNumber = number;
    int wanted = std::exchange(list._mask, int(GraphicsDevice::ForgetMask));
    list.SetMaterial(nullptr);
    list.CloseBatches();
    list.StartBatch({});
    list.CloseBatches();
    list._mask = GraphicsDevice::AddToMask;
    for (SpriteMask* mask : Masks) {
        if (!mask->Sprite || order < mask->FirstOrder || mask->LastOrder < order) continue;
        list.SetFrame(mask->Node().DrawnMatrix());
        list.AddSprite(*mask->Sprite, {-mask->Sprite->Size * mask->Sprite->Pivot, mask->Sprite->Size}, White);
    }
    list._mask = wanted;
    list.CloseBatches();
}

// ---- meshes --------------------------------------------------------------------------------------

engine::Mesh& MeshRenderer::OwnMesh() {
    if (!Mesh)
        Mesh = std::make_shared<engine::Mesh>();
    else if (Mesh->_owner != Id())
        Mesh = Mesh->Copy();
    Mesh->_owner = Id();
    return *Mesh;
}

void MeshRenderer::OnLoaded() {
    Renderer::OnLoaded();
    if (Mesh && Mesh->_owner && Mesh->_owner != Id()) OwnMesh();
}

Rect MeshRenderer::Bounds() const { return Mesh ? BoundsOf(Mesh->Bounds()) : Rect(); }

void MeshRenderer::Draw(DrawList& list) {
    if (!Mesh) return;
    list.SetFrame(Node().DrawnMatrix());
    list.SetTint(Tint);
    for (size_t part = 0; part < Mesh->Triangles.size(); ++part) {
        list.SetMaterial(part < Materials.size() ? Materials[part] : Material);
        list.AddMesh(*Mesh, int(part));
    }
}

}  // namespace engine
