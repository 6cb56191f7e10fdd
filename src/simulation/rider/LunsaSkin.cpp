/*
 * Finds the pictures of a skin by its name and hands them to the renderers and animations that
 * show it. GetSpriteList builds the paths for the rider's looks and also serves the preview and
 * the random crawl; the ragdoll loads its parts one by one from a folder of its own. The two
 * random components pick a name from their list when they start.
 */
#include "simulation/rider/LunsaSkin.h"

#include "presentation/animation/ImageAnimation.h"
#include "presentation/animation/SpriteAnimation.h"

COMPONENT(LunsaSkin, Component, AnimationIdle, AnimationCrawl, AnimationTurnBack, AnimationTurnBackReversed,
          AnimationTurnFront, AnimationTurnFrontReversed, CurrentSkin)
COMPONENT(LunsaRagdollSkin, Component, SpriteHead, SpriteHair1, SpriteHair2, SpriteHips, SpriteTorso, SpriteLeftArm,
          SpriteLeftHand, SpriteRightArm, SpriteRightHand, SpriteTopLeftLeg, SpriteLeftLeg, SpriteLeftFoot,
          SpriteTopRightLeg, SpriteRightLeg, SpriteRightFoot, CurrentSkin)
COMPONENT(RandomLunsaSkin, Component, ImageAnimation, skinNames, ApplyRandomSkin)
COMPONENT(RandomTorvekSkin, Component, Image, skinNames, ApplyRandomSkin)

LunsaSkin::SpriteList LunsaSkin::GetSpriteList(const std::string& skin, std::string_view animation, int count) {
    SpriteList sprites;
    // For a skin "Ice", "Crawl" and 6 this loads "Lunsa/Ice/Lunsa_Ice_Crawl_01" to "_06". A
    // picture that fails to load still takes its place as null, so the list has `count` entries
    // and the preview may read the first without asking.
    for (int i = 1; i <= count; ++i)
        sprites.push_back(Resources::Load<Sprite>(fmt::format("Lunsa/{0}/Lunsa_{0}_{1}_{2:02}", skin, animation, i)));
    return sprites;
}

void LunsaSkin::SetSkin(const std::string& skin) {
    // The idle picture vouches for the whole skin. It is tried before anything is changed, so an
    // unknown name leaves the old skin complete.
    if (!GetLunsaPreviewSprite(skin)) return;  // names come from other players too
    CurrentSkin = skin;
    SpriteList back = GetSpriteList(skin, SpriteNameTurnBack, 3);
    SpriteList front = GetSpriteList(skin, SpriteNameTurnFront, 3);
    AnimationIdle->Sprite = GetLunsaPreviewSprite(skin);
    AnimationCrawl->Sprites = GetSpriteList(skin, SpriteNameCrawl, 6);
    AnimationTurnBack->Sprites = back;
    AnimationTurnFront->Sprites = front;
    // The reversed turns have no pictures of their own; they show the same three backwards, 03,
    // 02, 01.
    AnimationTurnBackReversed->Sprites.assign(back.rbegin(), back.rend());
    AnimationTurnFrontReversed->Sprites.assign(front.rbegin(), front.rend());
}

void LunsaRagdollSkin::SetSkin(const std::string& skin) {
    CurrentSkin = skin;
    auto dress = [&](const Ref<SpriteRenderer>& renderer, const char* part, const Ref<SpriteRenderer>& left = nullptr) {
        auto sprite = Resources::Load<Sprite>(fmt::format("Lunsa/{0}/Ragdoll/Lunsa_{0}_{1}", skin, part));
        // Set either way, so that a part mirrored for the last skin is turned back when the new
        // one has its own picture.
        renderer->FlipX = !sprite;
        renderer->Sprite = sprite || !left ? sprite : left->Sprite;
    };
    dress(SpriteHead, SpriteNameHead);
    dress(SpriteHair1, SpriteNameHair1);
    dress(SpriteHair2, SpriteNameHair2);
    dress(SpriteHips, SpriteNameHips);
    dress(SpriteTorso, SpriteNameTorso);
    dress(SpriteLeftArm, SpriteNameLeftArm);
    dress(SpriteLeftHand, SpriteNameLeftHand);
    dress(SpriteTopLeftLeg, SpriteNameTopLeftLeg);
    dress(SpriteLeftLeg, SpriteNameLeftLeg);
    dress(SpriteLeftFoot, SpriteNameLeftFoot);
    // The right parts come after the left ones, whose sprites they may borrow. Earlier they would
    // pick up those of the previous skin.
    dress(SpriteRightArm, SpriteNameRightArm, SpriteLeftArm);
    dress(SpriteRightHand, SpriteNameRightHand, SpriteLeftHand);
    dress(SpriteTopRightLeg, SpriteNameTopRightLeg, SpriteTopLeftLeg);
    dress(SpriteRightLeg, SpriteNameRightLeg, SpriteLeftLeg);
    dress(SpriteRightFoot, SpriteNameRightFoot, SpriteLeftFoot);
}

// With no names to choose from, the animation keeps the pictures it has.
void RandomLunsaSkin::ApplyRandomSkin() {
    if (!skinNames.empty())
        ImageAnimation->Sprites = LunsaSkin::GetSpriteList(skinNames[size_t(Random::Range(0, int(skinNames.size())))],
                                                           LunsaSkin::SpriteNameCrawl, 6);
}

// Nothing but the folder is put before the name here, so the list must hold whole picture names,
// unlike the skin names that VaziSkin::GetVaziTextures takes.
void RandomTorvekSkin::ApplyRandomSkin() {
    if (!skinNames.empty())
        Image->SetSprite(
            Resources::Load<Sprite>("Torvek/" + skinNames[size_t(Random::Range(0, int(skinNames.size())))]));
}
