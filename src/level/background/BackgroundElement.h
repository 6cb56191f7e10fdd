#pragma once
#include "level/objects/ObjectBase.h"

// A picture on a layer of the background. Its own place is an edge or the middle of the picture.
class BackgroundElement : public ObjectBase {
public:
    enum class AnchoringX { Left, Middle, Right };
    enum class AnchoringY { Top, Middle, Bottom };

    Ref<engine::SpriteRenderer> SpriteRenderer;  // on a child; its sprite has the pivot in the middle
    Ref<SceneObject> Anchor;
    AnchoringX AnchorX = AnchoringX::Left;
    AnchoringY AnchorY = AnchoringY::Middle;
    float SpriteWidth = 0, SpriteHeight = 0;  // once it is anchored

    void Initialize() override;
    float AnchorPositionX();
    float AnchorPositionY();
    void ApplyAnchorToSprite();
    void ApplyAnchorSettingsToAnchor();  // the same, but the picture stays where it is seen

private:
    Vector2 DrawnSize() const;
};

// One with another picture each time.
class BackgroundSpritesElement : public BackgroundElement {
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;

    void Initialize() override;
};

// Twinkles once; its template switches it off then.
class Star : public ObjectBase {};
