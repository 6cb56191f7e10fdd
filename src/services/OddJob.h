#pragma once
#include "engine/core/Component.h"
#include "engine/core/Notice.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RichTextLabel.h"
#include "foundation/Engine.h"

// A row of the local offerwall. All that it asks of the player is patience; who leaves the page has to begin again.
class OddJob : public Component {
public:
    int Rez = 1;
    float Seconds = 5;  // of real time
    Ref<RichTextLabel> LabelPay;
    Ref<Image> Fill;
    Ref<SceneObject> ButtonBegin, Progress, Done;  // one of them shows

    Notice<> OnDone;  // whoever pays for it shows that

    const std::string& Id() const { return Node().Name(); }
    void Begin() { ShowOnly(Progress); }
    void ShowAsDone() { ShowOnly(Done); }

    void OnWake() override;
    void OnFrame() override;

private:
    void ShowOnly(const SceneObject* shown);

    float _workedFor = 0;
};
