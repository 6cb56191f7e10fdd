/*
 * Loads the tables that the backend decides by from JSON resources into one object and looks
 * entries up in them. Shipped() reads one file after the other and catches nothing, so a caller
 * gets a filled object or an exception. The finders hand out pointers into these tables, or null
 * when nothing matches; such a pointer lives no longer than the Content it came from.
 */
#include "services/backend/Content.h"

#include <algorithm>

#include "engine/data/Resources.h"
#include "metagame/rules/EventRules.h"

using namespace engine;

ENUMERATION(host::Availability, Always, Weekdays, Weekend, Offered, Monthly, Once)
RECORD(host::Good, void, Item, When, MinimumLevel)
RECORD(host::SeededPlayer, void, Id, Name, FriendCode, Level, TorvekSkin, LunsaSkin, BallItem, RiderItem, Skill,
       HoursAway)
RECORD(host::ListedLevel, Data::Level::LevelData, Theme, EndPattern)

namespace host {

namespace {

JsonTree Read(const std::string& file) { return Json::Parse(Resources::ReadFile(file), file); }

}  // namespace

std::shared_ptr<const Content> Content::Shipped() {
    auto content = std::make_shared<Content>();
    auto configurations = Json::FromTree<std::vector<Data::GameConfiguration>>(Read("GameConfiguration.json"));
    // Should several be marked as current, the last one wins; with none, the default-constructed
    // configuration stays.
    for (Data::GameConfiguration& configuration : configurations)
        if (configuration.IsCurrent) content->Configuration = std::move(configuration);
    // The tree is kept beside the records parsed from it, so both describe the same levels.
    content->LevelTree = Read("Levels.json");
    content->Levels = Json::FromTree<std::vector<ListedLevel>>(content->LevelTree);
    content->Chests = Json::FromTree<Data::LootBoxRewardConfig>(Read("backend/chests.json")).LootBoxReward;
    // The order in the file matters, since FindBracket takes the first match.
    content->Brackets = Json::FromTree<std::vector<Data::User::RewardBundle>>(Read("backend/rewards.json"));
    content->Goods = Json::FromTree<std::vector<Good>>(Read("backend/shop.json"));
    content->Objectives = Json::FromTree<Data::ObjectiveExportConfig>(Read("backend/objectives.json"));
    content->Players = Json::FromTree<std::vector<SeededPlayer>>(Read("backend/players.json"));
    return content;
}

const ListedLevel* Content::FindLevel(const std::string& id) const {
    auto found = std::find_if(Levels.begin(), Levels.end(), [&](const ListedLevel& level) { return level.GUID == id; });
    return found == Levels.end() ? nullptr : &*found;
}

const Good* Content::FindGood(const std::string& shortCode) const {
    auto found =
        std::find_if(Goods.begin(), Goods.end(), [&](const Good& good) { return good.Item.ShortCode == shortCode; });
    return found == Goods.end() ? nullptr : &*found;
}

// Null has two causes here: the id is not in the map, or its entry holds no object.
const Data::EquipmentConfigData* Content::FindItem(int id) const {
    const auto* found = Configuration.Equipment.EquipmentData.Find(id);
    return found ? found->get() : nullptr;
}

const Data::SkinConfigData* Content::FindSkin(int id) const {
    const auto* found = Configuration.Skins.SkinsData.Find(id);
    return found ? found->get() : nullptr;
}

// The first places have brackets of their own, all others go by the share of the board.
const Data::User::RewardBundle* Content::FindBracket(Data::User::RewardType type, int rank, int players) const {
    // Where two brackets both cover a rank, the earlier one in the list hides the later.
    for (const Data::User::RewardBundle& bracket : Brackets)
        if (bracket.Type == type && Rules::IsInBracket(bracket, rank, players)) return &bracket;
    return nullptr;
}

}  // namespace host
