/*
 * Keeps a picture at the camera and turns the layer's parallax into a texture offset. Initialize
 * prepares an own material and the scale from units to repeats; each frame then sets place and
 * offset together.
 */
#include "level/background/BackgroundUVMoveElement.h"

COMPONENT(BackgroundUVMoveElement, BackgroundElement, Layer, Material, StartingOffset)
COMPONENT(BackgroundUVSelfMovingElement, BackgroundUVMoveElement, MoveSpeed)

void BackgroundUVMoveElement::OnWake() {
    // Comes first because Initialize already draws with this offset.
    SetStartingOffset();
    Initialize();
}

void BackgroundUVMoveElement::Initialize() {
    BackgroundElement::Initialize();
    bool hasPicture = SpriteRenderer && SpriteRenderer->Sprite;
    _canMove = hasPicture && (Layer->HorizontalParallax || Layer->VerticalParallax);
    if (!hasPicture) return;

    SpriteRenderer->Material = Material ? Material->Copy() : engine::Material::Create("Sprite");
    Vector2 scrolls(Layer->HorizontalParallax, Layer->VerticalParallax);
    // The flags count as 1 or 0: a picture 500 wide gives 0.002 repeats per unit, so a place of
    // 250 scrolls it by half a picture.
    _repeatsPerUnit = scrolls / SpriteRenderer->Sprite->Size;
    SetTextureOffset();
}

void BackgroundUVMoveElement::SetTextureOffset() {
    Vector2 place = -Layer->PositionFromCamera();
    Node().SetLocalPosition(Vector3(place, 0));
    SpriteRenderer->Material->SetMainTextureOffset(_repeatsPerUnit * place + _offset);
}

void BackgroundUVMoveElement::OnFrame() {
    if (_canMove)
        SetTextureOffset();
    else
        Node().SetLocalPosition(Vector3(-Layer->PositionFromCamera(), 0));
}

void BackgroundUVSelfMovingElement::OnFrame() {
    // Advances before the base call, which writes the offset to the material.
    _offset += MoveSpeed * Time::Delta();
    BackgroundUVMoveElement::OnFrame();
}
