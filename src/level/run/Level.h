#pragma once
#include "foundation/Singleton.h"
#include "level/run/LevelCountdown.h"
#include "level/run/LevelData.h"

class Background;
class LevelPatternGenerator;

// What a run takes place in: the ball, the road, the background and the countdown.
class Level : public Singleton<Level> {
public:
    Ref<SceneObject> Character;  // on while a level is loaded
    Ref<::Vazi> Vazi;
    Ref<LevelPatternGenerator> PatternGenerator;
    LevelCountdown Countdown;
    std::shared_ptr<::LevelData> LevelData;  // none: no level is loaded

    // After Clear. The level stands if the generator then has a current pattern.
    void Init(std::shared_ptr<::LevelData> levelData, const Data::Event::EventData* eventData,
              const PatternList& levelPatternsData);
    void Clear();
    void GenerateBackground();

    ThemeManager::ThemeType Theme() const { return LevelData ? LevelData->Theme : ThemeManager::ThemeType{}; }
    bool IsPaused() const { return Countdown.IsRunning(); }
    float VaziDistanceDone() const;  // along the way, up to the ball or her ragdoll

    void OnWake() override;
    void OnFrame() override;

private:
    void DestroyBackground();

    Ref<Background> _background;
};
