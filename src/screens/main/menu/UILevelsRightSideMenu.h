#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "screens/CountdownText.h"

// The buttons at the right edge of the level screen: objectives, the special offer, the season.
class UILevelsRightSideMenu : public Component {
public:
    Ref<SceneObject> ButtonDailyObjectives;
    Ref<SceneObject> NotificationDailyObjective;    // a reward waits
    Ref<SceneObject> NotificationDailyObjectiveAd;  // a video would bring one more objective
    Ref<SceneObject> TutorialHighlightDailyObjectiveButton;
    Ref<SceneObject> ButtonSpecialOffers, NotificationSpecialOffers;
    Ref<RichTextLabel> LabelSpecialOffersTimer;
    Ref<Button> ButtonCelebration;
    Ref<RichTextLabel> LabelCelebrationTimer;

    void DailyObjectivesClicked();
    void SpecialOffersClicked();
    void CelebrationClicked();

    void OnFrame() override;

private:
    void UpdateDailyObjectives();
    void UpdateSpecialOffer();
    void UpdateCelebration();

    double _lastOfferTimeUpdate = -1;
    CountdownText _offerCountdown, _celebrationCountdown;
};
