#pragma once
#include "presentation/windows/PopupBase.h"

class TranslatedText;

// The player's tickets of one kind, when the next one comes, and two ways not to wait for it.
class PopupEventTickets : public PopupBase {
public:
    Ref<TranslatedText> LabelTitle, LabelAdBoostTimer;
    Ref<RichTextLabel> LabelTicketAmount, LabelNextTicketTimer, LabelDescription, LabelRezCost;
    Ref<SceneObject> NextTicketTimer;
    Ref<Button> ButtonWatchAd, ButtonSpendRez;
    Ref<Image> ImageTicket;
    std::shared_ptr<Sprite> SpriteDailyTicket, SpriteWeeklyTicket;

    using PopupBase::Show;
    void Show(bool isDailyLayout);

    void OnUseAdBoost();
    void OnSpendRez();
    int64_t GetTicketRechargeTimeRemainingMs() const;
    int64_t GetAdBoostRechargeTimeRemainingMs() const;

    void OnFrame() override;

private:
    struct Tickets {
        int Currency, MaxAmount, AdBoostAmount;
        int64_t TicketRechargeTime, AdBoostWaitDelay;
        int64_t LastTimestampTicketBelowMax, LastTimestampAdBoost;
    };
    Tickets Read() const;  // anew each time: replies change them

    void ShowAmount(const Tickets& tickets);
    void ShowNextTicketTimer();
    void ShowAdBoostTimer();
    void Refill();

    bool _isDailyLayout = true;
    // As last drawn; -1 has them drawn anew.
    int64_t _oldTicketTimerSeconds = -1, _oldAdBoostTimerSeconds = -1;
    int _oldTicketAmount = -1;
};
