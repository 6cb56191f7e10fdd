#pragma once
#include "backend/records/Social.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/run/GameResult.h"

// The rules of a run: when it is over, and whether it was won.
class BaseMode : public Component {
public:
    static constexpr int NoSeed = std::numeric_limits<int>::min();

    int Seed = NoSeed;
    bool IsActive = false;    // between Init and End
    bool ForcePause = false;  // another mode lies above
    std::shared_ptr<GameResult> Result = std::make_shared<GameResult>();

    virtual void Init();
    virtual void End();
    void OnFrame() override;
    virtual std::string TextToShow() const = 0;  // of the time label
    virtual bool HasFailed() const { return IsCompletelyDead(); }
    virtual bool HasSucceeded() const { return false; }
    virtual bool IsTimeUp() const { return false; }  // then no gate counts, though she may still be sliding
    virtual double GetBestScore(double previous) const = 0;

    bool IsOver() const { return HasSucceeded() || HasFailed(); }
    bool IsCompletelyDead() const;  // she fell off and lies still
};

// As far as she comes.
class NoneMode : public BaseMode {
public:
    std::string TextToShow() const override { return ""; }
    double GetBestScore(double previous) const override { return std::max(previous, double(Result->Distance)); }
};

// As far as she comes within a time.
class DistanceMode : public BaseMode {
public:
    float RaceTotalDuration = 0;  // seconds

    float TimeRemaining() const { return std::max(RaceTotalDuration - Result->GameTime, 0.f); }
    void OnFrame() override;
    std::string TextToShow() const override;
    bool HasFailed() const override { return IsCompletelyDead() && !IsTimeUp(); }
    bool HasSucceeded() const override { return IsCompletelyDead() && IsTimeUp(); }
    bool IsTimeUp() const override { return Result->GameTime >= RaceTotalDuration; }
    double GetBestScore(double previous) const override { return std::max(previous, double(Result->Distance)); }
};

// To the end pattern in the shortest time.
class RaceMode : public BaseMode {
public:
    float RaceTotalDistance = 0;  // up to the last straight

    float FinishLine() const { return RaceTotalDistance + Data::Event::EventData::FinalStraight; }

    void Init() override;
    void OnFrame() override;
    std::string TextToShow() const override;
    bool HasSucceeded() const override { return _hasSucceeded; }
    double GetBestScore(double previous) const override;

private:
    int _lastCheckpointCount = 0;
    bool _hasSucceeded = false;
};
