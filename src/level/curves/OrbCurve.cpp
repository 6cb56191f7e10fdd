/*
 * Turns a path into evenly spaced orbs and can bridge two such rows with a generated one. The path
 * is measured first, which yields the number of places and the share of the length between them;
 * each place is then looked up by its index. Spawning and previews both rely on that measurement,
 * so it must be redone after the path or spacing changes. Hidden places keep their index, so gaps
 * do not shift the other orbs.
 */
#include "level/curves/OrbCurve.h"

#include "foundation/Helper.h"
#include "level/patterns/Pattern.h"
#include "level/run/CheckpointManager.h"
#include "simulation/powerups/TimeOrb.h"

COMPONENT(OrbCurve, Track, (PreviewOrbModel, OptionalReference), TimeOrbTemplate, DistanceBetweenOrbs,
          IntroDistanceOffset, EasyDistanceOffset, MediumDistanceOffset, HardDistanceOffset, ExpertDistanceOffset,
          AfterExpertMultiplierDistanceOffset)

namespace {
const std::string SpacingKey = "DistanceBetweenOrbs";
constexpr int DisabledKey = int(OrbCurve::OrbCurveNodeCustomData::IsDisabled);
constexpr float LeastSpacing = 5;
constexpr float MostOrbs = 2000;  // pattern files may hold anything
constexpr int OrbsPerStep = 6;    // a whole row in one frame would be felt
}  // namespace

// ---- the way into a level ----

Steps<> OrbCurve::InitializeAsync(bool inPlayMode) {
    _inPlayMode = inPlayMode;
    co_yield Track::InitializeAsync(inPlayMode);
    LoadBalancedDifficultyDistanceOffset();
    if (PatternObjectData)
        DistanceBetweenOrbs = PatternObjectData->AdditionalData.Number(SpacingKey).value_or(DistanceBetweenOrbs);

    if (!inPlayMode) {
        // The list is emptied before the orbs are destroyed; entries whose orb is already gone are
        // passed over.
        for (TimeOrb* orb : std::exchange(_playModeOrbs, {}))
            if (orb) Destroy(&orb->Node());
        co_return;
    }
    UpdateCurveRelatedData();
    for (int i = 0; i < _orbCount; ++i) {
        // A row of 20 pauses before orbs 6, 12 and 18.
        if (i > 0 && i % OrbsPerStep == 0) co_yield Empty;
        SpawnOrb(i);
    }
}

void OrbCurve::RefreshLineRenderer() {
    Track::RefreshLineRenderer();
    Visible = false;
}

void OrbCurve::Save() {
    Track::Save();
    PatternObjectData->AdditionalData.Set(SpacingKey, DistanceBetweenOrbs);
}

// ---- spacing ----

float OrbCurve::BalancedDistanceBetweenOrbs() const {
    // A spacing of 40 with an offset of -38 gives 5, not 2. The limit also keeps the later
    // division away from zero, and fmax returns it if the sum is not a number.
    return std::fmax(DistanceBetweenOrbs + DistanceBetweenOrbsDifficultyOffset, LeastSpacing);
}

void OrbCurve::LoadBalancedDifficultyDistanceOffset() {
    auto* pattern = Node().GetInParents<Pattern>();
    if (!pattern) return;
    // The cases assign through this reference, so loading again starts from the difficulty's
    // offset instead of piling up. Without a pattern above, the present offset stays.
    float& offset = DistanceBetweenOrbsDifficultyOffset;
    switch (pattern->Difficulty) {
        using enum PatternData::PatternDifficulty;
        case Intro: offset = IntroDistanceOffset; break;
        case Easy: offset = EasyDistanceOffset; break;
        case Medium: offset = MediumDistanceOffset; break;
        case Hard: offset = HardDistanceOffset; break;
        case Expert: offset = ExpertDistanceOffset; break;
    }
    CheckpointManager* checkpoints = CheckpointManager::Instance();
    int levelsBeyondExpert = checkpoints ? checkpoints->LastCheckpointCreatedCount() - 1 : 0;
    // With a count of 3 the loop runs twice and adds the multiplier times 5 and times 6, 11 in
    // all. Counts of 0 or 1 add nothing.
    for (int i = 0; i < levelsBeyondExpert; ++i)
        offset += AfterExpertMultiplierDistanceOffset * float(_difficultyCount + i);
}

void OrbCurve::UpdateCurveRelatedData() {
    _curveLength = Curve->CalculateLength();
    _orbCount = 0;
    _realDistanceBetweenOrbsRatio = 0;
    // Leaving here with a count of 0 means no orbs, and no infinite length reaches the conversion
    // to int.
    if (Curve->Nodes().empty() || !std::isfinite(_curveLength)) return;

    float spacing = BalancedDistanceBetweenOrbs();
    float gaps = std::min(std::floor(_curveLength / spacing), MostOrbs);
    // There is one more place than gaps: a length of 430 at spacing 100 has 4 gaps and 5 places.
    _orbCount = int(gaps) + 1;
    // A path shorter than the spacing keeps a single place at its start, and the division by gaps
    // is avoided.
    if (gaps == 0) return;
    // What is left over goes to the gaps; the last place falls just before the end.
    float gap = spacing + (_curveLength - gaps * spacing) / gaps - 0.0001f;
    // In the case of 430, the 30 left over makes each gap about 107.5, a share of about 0.25.
    _realDistanceBetweenOrbsRatio = std::min(gap / _curveLength, _curveLength - 1);
}

Vector2 OrbCurve::GetOrbPosition(int orbIndex, bool& isOrbVisible) const {
    int node, direction;
    float nodeRatio;
    float share = _realDistanceBetweenOrbsRatio * float(orbIndex);
    Vector2 position = Curve->GetPoint(share, false, node, direction, nodeRatio);

    bool isLast = orbIndex >= _orbCount - 1;
    bool isSkipped = _skipFirstAndLast && (orbIndex < 1 || isLast);
    // On a closed path the last place falls on the first, which already has an orb.
    bool repeatsFirst = Curve->Loop() && isLast;
    isOrbVisible = !isSkipped && !repeatsFirst && !IsSectionDisabled(node);
    return position;
}

bool OrbCurve::IsSectionDisabled(int index) const {
    const auto& nodes = Curve->Nodes();
    size_t next = size_t(index) + 1;
    // Both ends must be disabled: with only nodes 0 and 1 marked, the section between them is
    // empty and the one from 1 to 2 keeps its orbs. Nothing after the final node counts as
    // disabled.
    return next < nodes.size() && GetIsDisabledSection(*nodes[next - 1]) && GetIsDisabledSection(*nodes[next]);
}

bool OrbCurve::GetIsDisabledSection(const WPath::PathNode& nodeData) {
    const JsonTree* flag = nodeData.CustomData.Find(DisabledKey);
    if (!flag) return false;
    // The flag may be stored as a number or in another form; one that cannot be read leaves the
    // node enabled.
    return flag->is_number() ? flag->get<double>() != 0 : Json::AsFlag(*flag).value_or(false);
}

void OrbCurve::ToggleDisabledSection(WPath::PathNode& nodeData) {
    bool isDisabled = GetIsDisabledSection(nodeData);
    nodeData.CustomData[DisabledKey] = !isDisabled;
}

// ---- orbs ----

void OrbCurve::SpawnOrbs() {
    UpdateCurveRelatedData();
    for (int i = 0; i < _orbCount; ++i) SpawnOrb(i);
}

void OrbCurve::SpawnOrb(int orbIndex) {
    bool isVisible;
    Vector2 position = GetOrbPosition(orbIndex, isVisible);
    if (!isVisible) return;
    TimeOrb* orb = Clone(TimeOrbTemplate, &Node());
    orb->Node().SetLocalPosition(Vector3(position, 0));
    orb->Initialize(true);
    _playModeOrbs.push_back(orb);
}

void OrbCurve::UpdatePreviewOrbs() {
    UpdateCurveRelatedData();
    // Hiding all of them first keeps leftovers of a longer row out of sight, since the loop below
    // reaches only the present count.
    for (SceneObject* preview : _previewOrbs) preview->SetActive(false);
    if (_inPlayMode || !PreviewOrbModel) return;
    SceneObject& model = PreviewOrbModel->Node();
    for (int i = 0; i < _orbCount; ++i) {
        // Previews are reused, and the list grows by one only when the row outruns it.
        if (size_t(i) == _previewOrbs.size()) _previewOrbs.push_back(Clone(&model, model.Parent()));
        bool isVisible;
        Vector2 position = GetOrbPosition(i, isVisible);
        _previewOrbs[size_t(i)]->SetActive(isVisible);
        if (isVisible) _previewOrbs[size_t(i)]->SetLocalPosition(position);
    }
}

// ---- from one pattern to the next ----

OrbCurve* OrbCurve::Create(const OrbCurve& properties, SceneObject* parent) {
    SceneObject* object = Utils::CreateChildSceneObject(parent, "OrbCurve (Generated)");
    auto* curve = object->Add<OrbCurve>();
    curve->TimeOrbTemplate = properties.TimeOrbTemplate;
    curve->DistanceBetweenOrbs = properties.DistanceBetweenOrbs;
    // The offset is copied because the link is not put through InitializeAsync, which would load
    // it.
    curve->DistanceBetweenOrbsDifficultyOffset = properties.DistanceBetweenOrbsDifficultyOffset;
    curve->Curve = Utils::CreateChildSceneObject(object, "Curve")->Add<WPath>();
    curve->Curve->SetResolution(properties.Curve->Resolution());
    curve->Curve->EditorListeners.push_back(object);
    return curve;
}

OrbCurve::RowEnd OrbCurve::GetRowEnd(bool atTheRight) const {
    bool runsRight = Curve->Last()->LocalPosition.x > Curve->First()->LocalPosition.x;
    // A path drawn from right to left has its first node at the right, so the side asked for
    // decides which end is taken.
    bool isLast = runsRight == atTheRight;
    bool isVisible;
    Vector2 outer = GetOrbPosition(isLast ? _orbCount - 1 : 0, isVisible);
    // The neighbouring place gives the direction, which points from the row outwards. Visibility
    // is ignored, so an empty section still has an end.
    Vector2 inner = GetOrbPosition(isLast ? _orbCount - 2 : 1, isVisible);
    return {Node().Position() + outer, Normalized(outer - inner)};
}

Steps<OrbCurve*> OrbCurve::CreateLinkRoutine(Ref<OrbCurve> previous, Ref<OrbCurve> next, Ref<SceneObject> parent) {
    // The counts are set when a row is measured, so both rows must have been through that before
    // they can be linked.
    if (!previous || !next || previous->_orbCount == 0 || next->_orbCount == 0) co_return;
    RowEnd from = previous->GetRowEnd(true);
    RowEnd to = next->GetRowEnd(false);
    Vector2 way = to.Position - from.Position;

    WPath::PathNode first{.Curve = WPath::CurveType::Bezier}, last = first;
    // Each handle is half the horizontal distance long: for rows 200 apart that end level, they
    // are (100, 0) here and (-100, 0) at the other end, so the link leaves and arrives in line
    // with the rows.
    first.BezierPositionNext = from.Direction * way.x * 0.5f;
    last.LocalPosition = way;
    last.BezierPositionPrevious = to.Direction * way.x * 0.5f;

    OrbCurve* link = Create(*previous, parent);
    // The link's own node sits on the first end, which is why its first path node stays at zero
    // and the last is just the way across.
    link->Node().SetPosition(from.Position);
    link->Curve->Nodes() = {std::make_shared<WPath::PathNode>(first), std::make_shared<WPath::PathNode>(last)};
    // The new nodes have to be computed before SpawnOrbs measures the path.
    co_yield link->RefreshCurveRoutine(true);
    link->_skipFirstAndLast = true;  // the two rows have orbs there
    link->SpawnOrbs();
    co_yield link;
}
