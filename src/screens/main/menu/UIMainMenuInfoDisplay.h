#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class TranslatedText;
class UIParticleSpawner;

// The player's strip in the header: name, level, and the bar that gained experience flies into.
class UIMainMenuInfoDisplay : public Component {
public:
    Ref<RichTextLabel> LabelName;
    Ref<TranslatedText> LevelText;
    Ref<RichTextLabel> LabelXP;
    Ref<Image> ImageXPBarFilling, ImageXPBarFillingGainPreview;
    Ref<UIParticleSpawner> XPParticleSpawner;

    void UpdateXP();

    void OnStart() override;
    void OnFrame() override;

private:
    void UpdateName();
    bool UpdateLevel();  // true when it has changed
    void FollowXP();
    void SendFlying(int gain);

    std::string _lastName;
    int _lastLevel = -1, _lastParagonLevel = -1;
    int64_t _lastXP = -1;
};
