/*
 * Holds what all renderers share, and how sprites and meshes are measured and drawn. Being on
 * enters a renderer in RenderPass, which asks for its Bounds and, if it is in view, calls Draw to
 * fill the list. Materials and meshes may be shared; _owner holds the id of the renderer that has
 * one for itself.
 */
#include "engine/render/Renderers.h"

#include "engine/render/DrawList.h"
#include "engine/render/RenderPass.h"

ENUMERATION(engine::DrawMode, Simple, Sliced, Tiled)
COMPONENT(engine::Renderer, engine::Component, Material, Order, Tint)
COMPONENT(engine::SpriteRenderer, engine::Renderer, Sprite, Mode, Size, FlipX)
COMPONENT(engine::MeshRenderer, engine::Renderer, Mesh, Materials)

namespace engine {

// ---- all renderers ------------------------------------------------------------------------------

void Renderer::OnEnabled() { RenderPass::Add(*this); }
void Renderer::OnDisabled() { RenderPass::Remove(*this); }
// Stays true after the renderer is switched off, until the next picture raises the number.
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
    // An _owner of 0 means shared, and stays so. If 7 owns the material and its clone is 8, the
    // clone makes a copy here.
    if (Material && Material->_owner && Material->_owner != Id()) OwnMaterial();
}

Rect Renderer::BoundsOf(Rect local) const {
    const Matrix& world = Node().WorldMatrix();
    // The sides' shares along x and y are added up, so a turned rectangle still fits: 10x20 turned
    // by 90 degrees gives 20x10. This is the whole extent, halved only for the corner below.
    Vector2 half = glm::abs(Vector2(world[0]) * local.Size.x) + glm::abs(Vector2(world[1]) * local.Size.y);
    return {Vector2(world * Vector4(local.Center(), 0, 1)) - half * 0.5f, half};
}

// ---- sprites -------------------------------------------------------------------------------------

Rect SpriteRenderer::Place() const {
    if (!Sprite) return {};
    Vector2 size = Mode == DrawMode::Simple ? Sprite->Size : Size;
    Vector2 pivot = Sprite->Pivot;
    // Mirrors about the node, not the picture's middle: 100 wide with a pivot of 0.25, it reaches
    // from -75 to 25 instead of -25 to 75.
    if (FlipX) pivot.x = 1 - pivot.x;
    return {-size * pivot, size};
}

Rect SpriteRenderer::Bounds() const { return BoundsOf(Place()); }

void SpriteRenderer::Draw(DrawList& list) {
    if (!Sprite) return;
    list.SetFrame(Node().DrawnMatrix());
    list.SetMaterial(Material);
    list.AddSprite(*Sprite, Place(), Tint, Mode, FlipX);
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
        // With three triangle lists and two Materials, the third list takes Material.
        list.SetMaterial(part < Materials.size() ? Materials[part] : Material);
        list.AddMesh(*Mesh, int(part));
    }
}

}  // namespace engine
