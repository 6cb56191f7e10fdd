#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class ImageAnimation;
class SpriteAnimation;

// Dresses the rider: a skin is a name, and its pictures lie below "Lunsa/NAME".
class LunsaSkin : public Component {
public:
    using SpriteList = std::vector<std::shared_ptr<Sprite>>;

    static constexpr const char *SpriteNameIdle = "Idle", *SpriteNameCrawl = "Crawl", *SpriteNameTurnBack = "TurnBack",
                                *SpriteNameTurnFront = "TurnFront";

    Ref<SpriteRenderer> AnimationIdle;
    Ref<SpriteAnimation> AnimationCrawl;
    Ref<SpriteAnimation> AnimationTurnBack, AnimationTurnBackReversed;
    Ref<SpriteAnimation> AnimationTurnFront, AnimationTurnFrontReversed;
    std::string CurrentSkin;

    void SetSkin(const std::string& skin);  // one that the game does not have changes nothing
    static SpriteList GetSpriteList(const std::string& skin, std::string_view animation, int count);
    static std::shared_ptr<Sprite> GetLunsaPreviewSprite(const std::string& skin) {
        return GetSpriteList(skin, SpriteNameIdle, 1)[0];
    }
};

// The same for her ragdoll, part by part. A right part without a picture mirrors the left one.
class LunsaRagdollSkin : public Component {
public:
    // The parts in the names of their pictures.
    static constexpr const char *SpriteNameHead = "Head", *SpriteNameHair1 = "Hair01", *SpriteNameHair2 = "Hair02",
                                *SpriteNameHips = "Hips", *SpriteNameTorso = "Torso", *SpriteNameLeftArm = "LeftArm",
                                *SpriteNameLeftHand = "LeftHand", *SpriteNameRightArm = "RightArm",
                                *SpriteNameRightHand = "RightHand", *SpriteNameTopLeftLeg = "TopLeftLeg",
                                *SpriteNameLeftLeg = "LeftLeg", *SpriteNameLeftFoot = "LeftFoot",
                                *SpriteNameTopRightLeg = "TopRightLeg", *SpriteNameRightLeg = "RightLeg",
                                *SpriteNameRightFoot = "RightFoot";

    Ref<SpriteRenderer> SpriteHead, SpriteHair1, SpriteHair2, SpriteHips, SpriteTorso;
    Ref<SpriteRenderer> SpriteLeftArm, SpriteLeftHand, SpriteRightArm, SpriteRightHand;
    Ref<SpriteRenderer> SpriteTopLeftLeg, SpriteLeftLeg, SpriteLeftFoot;
    Ref<SpriteRenderer> SpriteTopRightLeg, SpriteRightLeg, SpriteRightFoot;
    std::string CurrentSkin;

    void SetSkin(const std::string& skin);
};

// Pictures of a random skin, for waiting windows.
class RandomLunsaSkin : public Component {
public:
    Ref<::ImageAnimation> ImageAnimation;
    std::vector<std::string> skinNames;
    void ApplyRandomSkin();
    void OnStart() override { ApplyRandomSkin(); }
};
class RandomTorvekSkin : public Component {
public:
    Ref<engine::Image> Image;
    std::vector<std::string> skinNames;
    void ApplyRandomSkin();
    void OnStart() override { ApplyRandomSkin(); }
};
