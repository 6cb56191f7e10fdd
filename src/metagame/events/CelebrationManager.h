/*
 * Holds the running celebration together with the pictures, fonts and colours for each one.
 * Current is the state that the look depends on: the getters for the look of the moment pass it to
 * Themed, while those for an event or a reward take the type from the caller, so these can keep a
 * look of their own. Themed picks the entry and falls back to the first. The private fields keep
 * the last usable data and the times at which it is judged or asked for again.
 */
#pragma once
#include <limits>

#include "backend/records/Skins.h"
#include "backend/records/Social.h"
#include "engine/core/Time.h"
#include "engine/ui/text/TextStyle.h"
#include "metagame/Manager.h"

// Knows whether a season's celebration is running, by the device's clock, and how the menus look during it.
class CelebrationManager : public Singleton<CelebrationManager> {
public:
    using Type = Data::CelebrationType;
    using Picture = std::shared_ptr<Sprite>;
    using FontMaterial = std::shared_ptr<TextStyle>;

    struct EventBannerInGameColors {
        Picture MiddleImage;
        Color Left = White, Right = White;
    };

    // Set by UpdateCelebrationFromServerResponse, and None whenever no season is running or the
    // client may not show it.
    Type Current = Type::None;

    // By celebration. The first entry is the look without one, and stands in for those that are missing.
    std::vector<Picture> RandomSkinIconSprites;
    std::vector<Picture> ButtonSprites, ButtonSelectedSprites;
    std::vector<Picture> ButtonEventMainMenuSprites, ButtonEventMainMenuSelectedSprites;
    std::vector<Picture> LevelBackGlowSprites, LevelEventGlowSprites;
    std::vector<Picture> MenuBackgroundSprites;
    // Objects rather than pictures; CurrentEventNotificationSprite hands out the entry itself, not
    // a copy of the object.
    std::vector<Ref<SceneObject>> EventNotificationTemplate;
    // Materials and colours lie in separate lists, so an entry added to one needs its partner at
    // the same index in the other.
    std::vector<FontMaterial> FontMaterials, FontCelebrationIconMaterials;
    std::vector<Color> FontColors, FontCelebrationIconColors;
    std::vector<Picture> EventBannerSprites;
    std::vector<EventBannerInGameColors> EventBannerInGame;

    void UpdateCelebrationFromServerResponse(const Data::Shared<Data::Celebration::CelebrationData>& data);
    void TryUpdateServerCelebration();

    static bool IsValidCelebration(Type type) { return type != Type::None; }
    bool IsInCelebration() const { return IsValidCelebration(Current); }
    // Before the start it already counts to the end, so ask IsInCelebration first.
    double TimeRemaining() const;  // seconds; negative once it is over
    std::vector<Data::Shared<Data::SkinConfigData>> SkinsConfigData() const;
    std::string CurrentNameString() const;
    bool CanShowReminderPopup() const;
    // To be called when the reminder is shown; until then CanShowReminderPopup keeps its answer.
    void SetReminderPopupSeen();

    // ---- the look of the moment ----
    Picture CurrentButtonSprite() const { return Themed(ButtonSprites, Current); }
    Picture CurrentButtonSelectedSprite() const { return Themed(ButtonSelectedSprites, Current); }
    Picture CurrentButtonEventMainMenuSprite() const { return Themed(ButtonEventMainMenuSprites, Current); }
    Picture CurrentButtonEventMainMenuSelectedSprite() const {
        return Themed(ButtonEventMainMenuSelectedSprites, Current);
    }
    Picture CurrentLevelGlowSprite() const { return Themed(LevelBackGlowSprites, Current); }
    Picture CurrentMenuBackgroundSprites() const { return Themed(MenuBackgroundSprites, Current); }
    SceneObject* CurrentEventNotificationSprite() const { return Themed(EventNotificationTemplate, Current); }
    FontMaterial CurrentFontMaterial() const { return GetFontMaterial(Current); }
    Color CurrentFontColor() const { return GetFontColor(Current); }
    FontMaterial CurrentFontCelebrationIconMaterial() const { return Themed(FontCelebrationIconMaterials, Current); }
    // White is passed for the case of an empty list, in place of a default Color.
    Color CurrentFontCelebrationIconColor() const { return Themed(FontCelebrationIconColors, Current, White); }

    // ---- that of an event or a reward ----
    Picture GetRandomSkinIconSprite(Type type) const { return Themed(RandomSkinIconSprites, type); }
    Picture GetButtonSprite(Type type) const { return Themed(ButtonSprites, type); }
    // Reads LevelEventGlowSprites, whereas CurrentLevelGlowSprite reads LevelBackGlowSprites; the
    // two lists are filled separately.
    Picture GetLevelGlowingRaySprite(Type type) const { return Themed(LevelEventGlowSprites, type); }
    FontMaterial GetFontMaterial(Type type) const { return Themed(FontMaterials, type); }
    Color GetFontColor(Type type) const { return Themed(FontColors, type, White); }
    Picture GetEventBannerSprite(Type type) const { return Themed(EventBannerSprites, type); }
    EventBannerInGameColors GetEventBannerInGameColors(Type type) const { return Themed(EventBannerInGame, type); }

    void OnFrame() override;

private:
    // The value for an empty list is none, which for pictures and materials means a null pointer,
    // so callers must be ready for that.
    template <class T>
    static T Themed(const std::vector<T>& list, Type type, T none = {}) {
        if (list.empty()) return none;
        // With three entries, type value 2 gives the third and value 5 the first. An entry that
        // exists but is null is returned as it is, without the fallback.
        return list[size_t(type) < list.size() ? size_t(type) : 0];
    }
    void CheckOnceADay();

    // Replaced only by data whose dates are usable; null until the first such answer, and then the
    // daily check has nothing to do.
    Data::Shared<Data::Celebration::CelebrationData> _nextCelebration;
    // Day number of the last check, compared for being different, so a clock that was set back
    // also leads to a new check.
    int _lastDay = 0;  // since the year 1
    // Seconds until the next request; the largest float means that none is planned.
    float _retry = std::numeric_limits<float>::max();
    DateTime _endDateTime;  // of the running celebration, or of the coming one
};
