#pragma once
#include "backend/records/Tutorial.h"
#include "presentation/animation/AnimationUnit.h"

class TranslatedText;

// The card of one level of the flying school: won, next, or locked.
class PopupTutorialLevelItem : public Component {
public:
    using Section = Data::Tutorial::TutorialSection;

    Ref<TranslatedText> LabelTitle;
    Ref<Button> ButtonPlay;
    Ref<Image> ImageContainer;
    Ref<SceneObject> TutorialHighlight, PanelCompleted, ImageLevelPreview;
    Ref<SceneObject> PanelDots;  // lead on to the next card
    Ref<AnimationUnit> AnimationLevelCompleted;
    std::shared_ptr<Sprite> SpriteContainerCompleted, SpriteContainerCurrent, SpriteContainerLocked;

    void Init(Section tutorialSection, const std::string& levelGUID);
    bool IsUnlocked() const;
    bool IsNext() const;  // pointed at, and free to be played
    void Play();

    void OnEnabled() override;
    void OnFrame() override;

private:
    void UpdateContext();

    Section _tutorialSection{};
    std::string _levelGUID;
    bool _initedContext = false;
    bool _wasCompleted = false;  // as last shown
};
