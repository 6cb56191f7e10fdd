/*
 * Fills a layer with elements from the pool and returns them when they are far away or switched
 * off. CreateElement asks whether an element may be made, takes it from the pool, records it and
 * places it through the derived class. Each frame CleanElements goes over that record before new
 * ones are made.
 */
#include "level/background/BackgroundElementGenerator.h"

#include "simulation/run/GameCamera.h"
#include "simulation/run/RunUi.h"

COMPONENT(BackgroundElementGenerator, Component, BackgroundLayer)
COMPONENT(BackgroundSpritesElementGenerator, BackgroundElementGenerator, ElementTemplate, MinYSpawnPosition,
          MaxYSpawnPosition, MinXDistanceBetweenElement, MaxXDistanceBetweenElement)
COMPONENT(BackgroundStarGenerator, BackgroundElementGenerator, Star, SpawnRegionSize)

void BackgroundElementGenerator::SetToBackground(ObjectBase* element) {
    if (!element) return;
    element->Node().SetActive(true);
    element->Node().SetParent(&Node());
    element->Node().SetLocalPosition(GetElementPosition(*element));
}

void BackgroundElementGenerator::CleanElements() {
    std::erase_if(_elements, [this](ObjectBase* element) {
        // An element that hangs elsewhere is no longer ours; it is only forgotten, as recycling it
        // here could take it from its new user.
        bool isTakenBack = !element || element->Node().Parent() != &Node();
        if (isTakenBack) return true;
        if (!ShouldDestroyElement(*element)) return false;
        PoolManager::Instance()->Recycle(element);
        return true;
    });
}

// ---- pictures ----

void BackgroundSpritesElementGenerator::OnStart() {
    ElementTemplate->Node().SetActive(false);
    float leftEdge = BackgroundLayer->Camera ? -BackgroundLayer->Camera->Width() / 2 : 0;
    // With the default distances the first picture starts 0 to 250 right of the view's left edge.
    _nextX = leftEdge + Random::Range(0.f, MaxXDistanceBetweenElement - MinXDistanceBetweenElement);
}

void BackgroundSpritesElementGenerator::OnFrame() {
    if (!BackgroundLayer || !BackgroundLayer->Camera) return;
    CleanElements();
    // The layer's own memory of the camera: a camera that was just put back has not moved the layer yet.
    float rightEdge = BackgroundLayer->Camera->Width() / 2 - BackgroundLayer->PositionFromCamera().x;
    // For a view 1000 wide, a layer at 300 and a remembered camera at 800, the edge is 500 + 500 =
    // 1000 on the layer.
    if (_nextX > rightEdge) return;
    BackgroundElement* element = CreateElement(ElementTemplate);
    if (!element) return;
    float gap = Random::Range(MinXDistanceBetweenElement, MaxXDistanceBetweenElement);
    // A picture 400 wide with a gap of 120 moves the next place by 520. The minimum of 1 keeps the
    // row advancing even when width and gap add up to nothing.
    _nextX += std::max(element->SpriteWidth + gap, 1.f);
}

Vector2 BackgroundSpritesElementGenerator::GetElementPosition(ObjectBase& element) {
    if (!dynamic_cast<BackgroundElement*>(&element)) return {0, 0};
    // Reads _nextX while it still holds this element's place; OnFrame moves it on only after
    // creation.
    return {_nextX, Random::Range(MinYSpawnPosition, MaxYSpawnPosition)};
}

bool BackgroundSpritesElementGenerator::ShouldDestroyElement(ObjectBase& element) {
    return std::abs(element.Node().Position().x - BackgroundLayer->Camera->Node().Position().x) > DestroyDistance;
}

// ---- stars ----

void BackgroundStarGenerator::OnFrame() {
    constexpr int PercentPerFrame = 10;
    CleanElements();
    if (RunUi::Current().IsPauseMenuVisible()) return;
    // About one frame in ten makes a star, so the rate rises with the frame rate.
    if (Random::Range(0, 100) < PercentPerFrame) CreateElement(Star);
}

Vector2 BackgroundStarGenerator::GetElementPosition(ObjectBase& element) {
    Vector2 half = SpawnRegionSize / 2.f;
    return {Random::Range(-half.x, half.x), Random::Range(-half.y, half.y)};
}
