#pragma once
#include "level/curves/Track.h"

class TimeOrb;

// A row of time orbs at even distances. Harder patterns and later stretches carry fewer.
class OrbCurve : public Track {
public:
    enum class OrbCurveNodeCustomData { IsDisabled };

    Ref<SpriteRenderer> PreviewOrbModel;  // stands for an orb while a pattern is edited
    Ref<TimeOrb> TimeOrbTemplate;
    float DistanceBetweenOrbs = 40;  // also in the record
    // Added to it, by the difficulty of the pattern.
    float IntroDistanceOffset = 0, EasyDistanceOffset = 0, MediumDistanceOffset = 0;
    float HardDistanceOffset = 0, ExpertDistanceOffset = 0;
    float AfterExpertMultiplierDistanceOffset = 0;  // more with each checkpoint after the first
    float DistanceBetweenOrbsDifficultyOffset = 0;  // all that is added at present

    float BalancedDistanceBetweenOrbs() const;
    void LoadBalancedDifficultyDistanceOffset();
    void UpdateCurveRelatedData();
    Vector2 GetOrbPosition(int orbIndex, bool& isOrbVisible) const;  // in the curve's frame
    void SpawnOrbs();
    void UpdatePreviewOrbs();

    // Carries the row on from one pattern to the next. Gives the new curve; nothing when one is missing.
    static Steps<OrbCurve*> CreateLinkRoutine(Ref<OrbCurve> previous, Ref<OrbCurve> next, Ref<SceneObject> parent);
    static OrbCurve* Create(const OrbCurve& properties, SceneObject* parent);

    // The section between two disabled nodes stays empty.
    static bool GetIsDisabledSection(const WPath::PathNode& nodeData);
    static void ToggleDisabledSection(WPath::PathNode& nodeData);

    Steps<> InitializeAsync(bool inPlayMode) override;
    void RefreshLineRenderer() override;
    void Save() override;

private:
    // The outermost place at one side of the row, in the world, and the direction in which the row ends there.
    struct RowEnd {
        Vector2 Position, Direction;
    };
    RowEnd GetRowEnd(bool atTheRight) const;
    bool IsSectionDisabled(int index) const;
    void SpawnOrb(int orbIndex);

    bool _inPlayMode = false;
    std::vector<Ref<SceneObject>> _previewOrbs;
    std::vector<Ref<TimeOrb>> _playModeOrbs;
    float _curveLength = 0;
    int _orbCount = 0;
    float _realDistanceBetweenOrbsRatio = 0;  // from one place to the next, as a share of the length
    bool _skipFirstAndLast = false;
    static constexpr int _difficultyCount = 5;
};
