#pragma once
#include "level/objects/LevelObject.h"

// A placed object whose shape is a path. The path is the very record of its pattern, not a copy.
class CurveObject : public LevelObject {
public:
    inline static const std::string CurveDataString = "Curve";  // key in the record

    Ref<WPath> Curve;

    WPath::PathData& Data() const { return *Curve->Data; }
    // The stored path, or a new one of three nodes.
    static std::shared_ptr<WPath::PathData> FromPatternObjectData(::PatternObjectData& data);

    bool CanRotate() const override { return false; }
    Steps<> InitializeAsync(bool inPlayMode) override;
    void Save() override;

    // Computes the path anew, and what is built from it.
    virtual Steps<> RefreshCurveRoutine(bool inPlayMode);
    void RefreshCurve(bool inPlayMode) { RefreshCurveRoutine(inPlayMode).Drain(); }

    // ---- editing; refresh afterwards ----
    virtual void Reverse() { Curve->Reverse(); }
    virtual void FlipHorizontal() { Curve->FlipHorizontal(); }
    virtual void FlipVertical() { Curve->FlipVertical(); }
    // A new node beyond this end of the path; none when it is no end.
    WPath::PathNode* ExtendLine(const WPath::PathNode* dataToExtend);
    WPath::PathNode* IntersectLine(int index);  // a new node before this one
    float CenterPointX() const { return CenterPoint(0); }
    float CenterPointY() const { return CenterPoint(1); }

private:
    float CenterPoint(int axis) const;
};

// The nodes of a path and the points of its tables between them, each once.
std::vector<Vector2> SamplePath(const WPath& path);
