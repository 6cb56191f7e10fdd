// The results count the distance, then the medals; after each, its share of the rewards flies into the totals.
#include "presentation/animation/transitions/AnimationMove.h"
#include "presentation/audio/SoundManager.h"
#include "screens/Share.h"
#include "screens/main/run/UIGameOver.h"
#include "screens/store/rewards/UIRewardedItemsSpawner.h"
#include "simulation/run/GameResult.h"

namespace {
constexpr std::string_view CollectSound = SoundIDs::UI::Results_CurrencyMove;
// The distance's part of the total weight, to which the medals add theirs.
constexpr float DistanceWeight = 1;

// One medal of each grade weighs 0.5 + 1 + 2 = 3.5. With the distance the total is 4.5, so the
// distance then brings 1 / 4.5, about 22 percent, of the rewards.
float WeightOfMedals(int bronze, int silver, int gold) { return 0.5f * float(bronze) + float(silver + 2 * gold); }
double RealSecondsSince(double time) { return Time::RealNow() - time; }

// Units per second: a short run is counted in a second and a half, a long one in three.
float CountingSpeed(float distance) {
    constexpr float ShortRun = 200, LongRun = 1500;  // shown metres
    auto metres = float(GameResult::DistanceFormula(distance));
    // 0 up to 200 metres and 1 from 1500 on; 850 metres lie halfway, at 0.5.
    float longness = std::clamp((metres - ShortRun) / (LongRun - ShortRun), 0.f, 1.f);
    // The factor is the part of the run counted in one second: 0.66 takes about 1.5 seconds, 0.33
    // about 3, and the 0.495 of an 850 metre run about 2. The 100 turns metres into units.
    return std::lerp(0.66f, 0.33f, longness) * metres * 100;
}
}  // namespace

void UIGameOver::ResetCountUp(const GameResult& result) {
    using enum Data::Level::CheckpointGrade;
    SetAnimationStep(ResultAnimationSteps::Distance);
    _currentDistance = 0;
    _targetDistance = result.Distance;
    LabelDistance->SetText(GameResult::GetDisplayDistance(0, true));
    _currentRewardAnimationWeight = 0;
    TotalRuvizazRewards->SetRuvizaz(0, false);
    TotalXPRewards->SetXP(0, false);
    // A count that was left midway may still have filled tiles and flights under way; both are
    // cleared before the new one.
    for (auto& tiles : {DistanceRuvizazRewards, DistanceXPRewards, MedalRuvizazRewards, MedalXPRewards}) tiles->Clear();
    for (auto& flight : {AnimationDistanceRuvizaz, AnimationDistanceXP, AnimationMedalRuvizaz, AnimationMedalXP})
        flight->Stop();

    LabelMedalsEmpty->Node().SetActive(result.CheckpointPerformances.empty());
    _bronzeMedalCount = GameResult::GetMedalCount(result.CheckpointPerformances, Bronze);
    _silverMedalCount = GameResult::GetMedalCount(result.CheckpointPerformances, Silver);
    _goldMedalCount = GameResult::GetMedalCount(result.CheckpointPerformances, Gold);
    _totalMedalCount = _bronzeMedalCount + _silverMedalCount + _goldMedalCount;
    // RevealMedals switches a medal on again as soon as its number is above zero.
    for (SceneObject* medal : {BronzeMedal, SilverMedal, GoldMedal}) medal->SetActive(false);
    _currentMedalIndex = 0;
    // Fixed for the whole count. The distance alone makes it 1, so SetCurrentRewards can divide by
    // it even without medals.
    _totalRewardAnimationWeight =
        DistanceWeight + WeightOfMedals(_bronzeMedalCount, _silverMedalCount, _goldMedalCount);
}

void UIGameOver::FillRewards(const GameResult& result) {
    _targetRuvizaz = int(result.RuvizazCollected);
    _targetXP = int(result.XpEarned);
    // Before Done, a later collecting step brings the new targets into the totals by itself. After
    // it no step would, so they are written here with the weight last reached, which after a
    // complete count is the full one.
    if (_currentResultAnimStep == ResultAnimationSteps::Done) UpdateTotalRewards();
}

void UIGameOver::SetAnimationStep(ResultAnimationSteps step) {
    _currentResultAnimStep = step;
    _currentStepStartTime = Time::RealNow();
}

void UIGameOver::UpdateResultAnimation() {
    using enum ResultAnimationSteps;
    switch (_currentResultAnimStep) {
        case Distance: return CountDistance();
        case DistanceCollect:
            if (!HasCollected(*AnimationDistanceRuvizaz, *AnimationDistanceXP)) return;
            // The totals have just taken this part; tiles left filled would show it a second time.
            SetCurrentRewards(*DistanceRuvizazRewards, *DistanceXPRewards, 0);
            return SetAnimationStep(Medals);
        case Medals: return CountMedals();
        case MedalsCollect:
            if (!HasCollected(*AnimationMedalRuvizaz, *AnimationMedalXP)) return;
            SetCurrentRewards(*MedalRuvizazRewards, *MedalXPRewards, 0);
            return SetAnimationStep(Done);
        case Done: return;
    }
}

void UIGameOver::CountDistance() {
    constexpr double PulseInterval = 0.1, Rest = 1;
    float step = CountingSpeed(_targetDistance) * Time::RealDelta();
    // The cap makes the last step land exactly on the target, which is what ends the count below.
    _currentDistance = std::min(_currentDistance + step, _targetDistance);
    LabelDistance->SetText(GameResult::GetDisplayDistance(_currentDistance, true));
    // Halfway along the distance the weight is 0.5; with a total of 4.5 the tiles then show about
    // 11 percent of the targets.
    _currentRewardAnimationWeight = DistanceWeight * SafeShare(_currentDistance, _targetDistance);
    SetCurrentRewards(*DistanceRuvizazRewards, *DistanceXPRewards, _currentRewardAnimationWeight);

    SoundManager& sounds = *SoundManager::Instance();
    if (_currentDistance < _targetDistance) {
        sounds.MaybePlaySound(CountingSound);
        if (RealSecondsSince(_lastDistanceLabelAnimTime) <= PulseInterval) return;
        // Written only while counting, at most about ten times a second. The rest after the count
        // is measured from this last pulse, so pulsing on at the target would keep the step from
        // ending.
        _lastDistanceLabelAnimTime = Time::RealNow();
        return AnimationDistanceLabel->Play();
    }
    sounds.StopSound(CountingSound);
    if (RealSecondsSince(_lastDistanceLabelAnimTime) <= Rest) return;

    SetAnimationStep(ResultAnimationSteps::DistanceCollect);
    AnimationDistanceRuvizaz->Play();
    AnimationDistanceXP->Play();
    sounds.PlaySound(CollectSound);
    // The mark waits for the complete number; for a run that is no record this switches it off.
    BestDistance->SetActive(_isNewBestDistance);
}

// One beat more than there are medals.
void UIGameOver::CountMedals() {
    constexpr double Beat = 0.35, Rest = 0.5;
    // With 2 medals the index goes 1, 2, 3 and then the closing rest begins. Without medals there
    // is a single empty beat.
    if (_currentMedalIndex <= _totalMedalCount) {
        // The first medal waits for half a second after the step has begun, the following ones for
        // the beat since the one before.
        if (RealSecondsSince(_currentStepStartTime) <= Rest || RealSecondsSince(_lastMedalGainTime) <= Beat) return;
        _lastMedalGainTime = Time::RealNow();
        return RevealMedals(++_currentMedalIndex);
    }
    if (RealSecondsSince(_lastMedalGainTime) <= Rest) return;

    SetAnimationStep(ResultAnimationSteps::MedalsCollect);
    AnimationMedalRuvizaz->Play();
    AnimationMedalXP->Play();
    // Without medals the step still runs through its flights, but silently.
    if (_totalMedalCount > 0) SoundManager::Instance()->PlaySound(CollectSound);
}

// Bronze first, gold last.
void UIGameOver::RevealMedals(int count) {
    // Each grade takes what the ones before have left over. With 2 bronze, 1 silver and 1 gold, a
    // count of 3 gives 2, 1 and 0. The extra beat, a count of 5, is capped to the same numbers as
    // 4.
    int bronze = std::min(count, _bronzeMedalCount);
    int silver = std::min(count - bronze, _silverMedalCount);
    int gold = std::min(count - bronze - silver, _goldMedalCount);
    auto show = [](SceneObject& medal, RichTextLabel& label, int number) {
        medal.SetActive(number > 0);
        label.SetText(std::to_string(number));
    };
    show(*BronzeMedal, *LabelBronzeMedal, bronze);
    show(*SilverMedal, *LabelSilverMedal, silver);
    show(*GoldMedal, *LabelGoldMedal, gold);

    float weight = WeightOfMedals(bronze, silver, gold);
    // The running weight includes the distance because the totals are made from it, while the
    // medal tiles below show the medals' part alone.
    _currentRewardAnimationWeight = DistanceWeight + weight;
    SetCurrentRewards(*MedalRuvizazRewards, *MedalXPRewards, weight);

    // The extra beat brings no new medal; going on would play the last gain again, or a bronze one
    // where there is no medal.
    if (count > _totalMedalCount) return;
    (gold > 0 ? AnimationGainGold : silver > 0 ? AnimationGainSilver : AnimationGainBronze)->Play();
    SoundManager::Instance()->PlaySound(SoundIDs::UI::Results_GainMedal);
}

// Once both tiles have landed, the totals take them.
bool UIGameOver::HasCollected(AnimationMove& ruvizazFlight, AnimationMove& xpFlight) {
    if (ruvizazFlight.IsPlaying() || xpFlight.IsPlaying()) return false;
    ruvizazFlight.ResetToDefaultState();
    xpFlight.ResetToDefaultState();
    // Relies on the weight that the counting step left behind: after the medals it is the full
    // weight, so the totals arrive at the targets.
    UpdateTotalRewards();
    return true;
}

void UIGameOver::UpdateTotalRewards() {
    SetCurrentRewards(*TotalRuvizazRewards, *TotalXPRewards, _currentRewardAnimationWeight);
}

void UIGameOver::SetCurrentRewards(UIRewardedItemsSpawner& ruvizaz, UIRewardedItemsSpawner& xp, float weight) {
    float share = weight / _totalRewardAnimationWeight;
    // Rounded from the whole target each time, not added up, so rounding errors don't pile up.
    // With a target of 100 and one gold medal the total weight is 3: the distance tile shows 33,
    // the medal tile 67, and the totals go from 33 to 100.
    ruvizaz.SetRuvizaz(int(std::nearbyint(float(_targetRuvizaz) * share)), true);
    xp.SetXP(int(std::nearbyint(float(_targetXP) * share)), true);
}
