#pragma once
#include "presentation/windows/PopupBase.h"

class PopupTutorialLevelItem;

// The three levels of the flying school. There is no way out but through them, until all are won.
class PopupTutorialLevels : public PopupBase {
public:
    Ref<PopupTutorialLevelItem> TutorialLevelItemTemplate;  // its copies go beside it

    void PlayTutorialCompletedAnimation();  // shows itself off for a moment, and closes
    bool IsAnimatingCompletion() const { return _isAnimatingCompletion; }

    void Back() override;
    void Submit() override;  // plays the next one
    void OnWake() override;

protected:
    void OnShow() override;
    void OnHidden() override { _isAnimatingCompletion = false; }

private:
    void SetCanClose(bool canClose);
    Task HideAfterCelebration();

    std::vector<Ref<PopupTutorialLevelItem>> _cards;
    bool _canClose = false;
    bool _isAnimatingCompletion = false;
};
