/*
 * Decides whether a seasonal celebration is running and answers what depends on it. The data comes
 * from the backend through TryUpdateServerCelebration, and UpdateCelebrationFromServerResponse
 * turns it into Current and _endDateTime by the UTC clock. OnFrame drives the rest: it retries a
 * failed request and has the data at hand judged again once a day, so a celebration can begin or
 * end without a new answer. The reminder methods keep their state in the player's LocalSettings.
 */
#include "metagame/events/CelebrationManager.h"

#include "backend/request/RewardRequests.h"
#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "metagame/MetaRun.h"
#include "metagame/MetaUi.h"
#include "metagame/shop/SkinsManager.h"

RECORD(CelebrationManager::EventBannerInGameColors, void, MiddleImage, Left, Right)
COMPONENT(CelebrationManager, Component, Current, RandomSkinIconSprites, ButtonSprites, ButtonSelectedSprites,
          ButtonEventMainMenuSprites, ButtonEventMainMenuSelectedSprites, LevelBackGlowSprites, LevelEventGlowSprites,
          MenuBackgroundSprites, EventNotificationTemplate, FontMaterials, FontColors, FontCelebrationIconMaterials,
          FontCelebrationIconColors, EventBannerSprites, EventBannerInGame)

using Data::Celebration::CelebrationData;
using Data::Celebration::CelebrationDate;

namespace {

constexpr float CelebrationRetry = 60;  // seconds

bool IsDate(const CelebrationDate& date) { return date.Day >= 1 && date.Month >= 1 && date.Month <= 12; }

// Its first moment; the month's last day stands in for one that this year lacks.
DateTime DateIn(int year, const CelebrationDate& date) {
    // A day 31 in April becomes 30, and 29 February becomes 28 in a year such as 2025.
    auto lastOfMonth = std::chrono::year(year) / date.Month / std::chrono::last;
    return DateTime::Of(year, date.Month, std::min(date.Day, int(unsigned(lastOfMonth.day()))));
}

struct Season {
    DateTime Start, End;

    // An end month before the start month means that the season crosses New Year: 15 December to 5
    // January, built for 2024, ends on 5 January 2025.
    Season(const CelebrationData& data, int year)
        : Start(DateIn(year, data.Start)), End(DateIn(data.End.Month < data.Start.Month ? year + 1 : year, data.End)) {}
    // End is the first moment of its day, so the end date itself is already outside the season.
    bool Contains(DateTime moment) const { return Start < moment && moment < End; }
};

// Counted from the year 1, as the player's file keeps it.
int64_t DeviceMilliseconds() { return Clock::Utc().Ticks / DateTime::TicksPerMillisecond; }

}  // namespace

void CelebrationManager::OnFrame() {
    if (!Meta::Config().Celebration.IsActive) return;
    CheckOnceADay();
    // Matters after a failed request, which sets 60 seconds; the initial value, the largest float,
    // is too big for a frame's time to lower.
    _retry -= Time::Delta();
    if (_retry < 0) TryUpdateServerCelebration();
}

void CelebrationManager::CheckOnceADay() {
    if (!_nextCelebration) return;
    DateTime now = Clock::Utc();
    int today = int(now.Ticks / DateTime::TicksPerDay);  // the computer may sleep for a month
    // _lastDay is left alone while a run is on or the main menu is hidden, so the check is
    // postponed and not lost.
    if (today == _lastDay || MetaRun::Current().InPlay() || !MetaUi::Current().IsMainMenuVisible()) return;
    _lastDay = today;
    // Must come before the update below, which can move _endDateTime on by a year. For a season
    // that ended on 5 January, a check on 6 January still sees that date here and asks for the
    // next one.
    if (now > _endDateTime) TryUpdateServerCelebration();
    UpdateCelebrationFromServerResponse(_nextCelebration);  // it may begin or end today
}

void CelebrationManager::TryUpdateServerCelebration() {
    // Keeps OnFrame from asking again while the request is out; a failure starts the countdown
    // anew.
    _retry = Meta::Held;
    auto take = [this](const Backend::Request::Celebration::CelebrationGetNextResponse& response) {
        UpdateCelebrationFromServerResponse(response.CelebrationData);
    };
    Backend::Request::Celebration::GetNext().Run(this, take, [this] { _retry = CelebrationRetry; });
}

void CelebrationManager::UpdateCelebrationFromServerResponse(const Data::Shared<CelebrationData>& data) {
    // Without usable dates the earlier celebration and its end stay as they were.
    if (!data || !IsDate(data->Start) || !IsDate(data->End)) return;
    _nextCelebration = data;
    DateTime now = Clock::Utc();
    int year = now.Split().Year;
    // Last year's season is needed for one that crosses New Year: on 2 January 2025, 15 December
    // to 5 January is running only as the season of 2024.
    Season thisYear(*data, year), lastYear(*data, year - 1);

    // A celebration made for a newer client is kept with its dates, but Current stays None.
    bool isPlayable = Meta::Config().Celebration.IsActive && data->Version <= Backend::ClientVersion;
    bool isRunning = thisYear.Contains(now) || lastYear.Contains(now);
    Current = isPlayable && isRunning ? data->Celebration : Type::None;
    _endDateTime = now < lastYear.End ? lastYear.End : thisYear.End;
}

double CelebrationManager::TimeRemaining() const {
    return double(_endDateTime - Clock::Utc()) / DateTime::TicksPerSecond;
}

std::vector<Data::Shared<Data::SkinConfigData>> CelebrationManager::SkinsConfigData() const {
    return SkinsManager::Instance()->GetSkinsConfigDataFromCelebration(Current);
}

std::string CelebrationManager::CurrentNameString() const {
    return Meta::Translate(Current == Type::Christmas ? "Level_Holiday" : "Level_" + NameOf(Current));
}

// ---- the reminder ----

bool CelebrationManager::CanShowReminderPopup() const {
    const Data::GameConfiguration& config = Meta::Config();
    if (!IsInCelebration() || !config.Celebration.IsActive) return false;
    if (Meta::Player().Level < config.Events.UnlockLevels.Daily1) return false;
    const Data::LocalSettings& settings = UserManager::Instance()->User->LocalSettings;
    // A celebration not yet announced is shown at once; the same one again only after
    // ShowPopupTimeMS has passed.
    if (settings.LastReminderCelebration != int(Current)) return true;
    return DeviceMilliseconds() - settings.LastReminderCelebrationMS >= config.Celebration.ShowPopupTimeMS;
}

void CelebrationManager::SetReminderPopupSeen() {
    Data::LocalSettings& settings = UserManager::Instance()->User->LocalSettings;
    settings.LastReminderCelebration = int(Current);
    settings.LastReminderCelebrationMS = DeviceMilliseconds();
    Meta::SavePlayer();
}
