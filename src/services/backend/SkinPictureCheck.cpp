// The content check names each picture that a configured skin lacks. The game itself says nothing:
// it keeps such a skin out of its lists, or shows a rider without a limb.
#include <fmt/format.h>

#include "engine/core/ContentCheck.h"
#include "engine/data/Resources.h"
#include "metagame/shop/SkinsManager.h"
#include "services/backend/Content.h"

namespace {

bool IsDrawn(const std::string& picture) { return engine::Resources::Exists(typeid(engine::Sprite), picture); }

std::vector<std::string> PicturesOfBall(const std::string& skin) {
    const std::string path = "Torvek/Torvek_" + skin;
    const bool isFlipbook = IsDrawn(path + "_01");
    return {isFlipbook ? path + "_01" : path, path + "_Hurt", path + "_Cheer"};
}

std::vector<std::string> PicturesOfRider(const std::string& skin) {
    std::vector<std::string> pictures;
    for (auto [animation, frames] : {std::pair{"Idle", 1}, {"Crawl", 6}, {"TurnBack", 3}, {"TurnFront", 3}})
        for (int frame = 1; frame <= frames; ++frame)
            pictures.push_back(fmt::format("Lunsa/{0}/Lunsa_{0}_{1}_{2:02}", skin, animation, frame));
    // Her right limbs mirror the left ones, unless they are drawn.
    for (const char* limb :
         {"Head", "Hair01", "Hair02", "Torso", "Hips", "LeftArm", "LeftHand", "TopLeftLeg", "LeftLeg", "LeftFoot"})
        pictures.push_back(fmt::format("Lunsa/{0}/Ragdoll/Lunsa_{0}_{1}", skin, limb));
    return pictures;
}

void CheckPicturesOf(const Data::SkinConfigData& skin) {
    const std::string& name = skin.TextureName;
    for (const std::string& picture :
         SkinsManager::IsTorvekSkin(skin.ID) ? PicturesOfBall(name) : PicturesOfRider(name))
        if (!IsDrawn(picture))
            engine::ContentProblem::Report(
                {"configuration/Skins.json", fmt::format("{} {}", skin.ID, name), "there is no picture " + picture});
}

void CheckSkinPictures() {
    if (!engine::Resources::Exists(typeid(engine::TextAsset), "GameConfiguration")) return;  // the content of a test
    try {
        const auto content = host::Content::Shipped();
        for (const auto& [id, skin] : content->Configuration.Skins.SkinsData) CheckPicturesOf(*skin);
    } catch (const std::exception& error) {
        engine::ContentProblem::Report({"configuration/Skins.json", "", error.what()});
    }
}

const bool areSkinPicturesChecked = (engine::ContentCheck::Add(CheckSkinPictures), true);

}  // namespace
