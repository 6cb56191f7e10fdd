/*
 * Keeps two separate queues of spoken lines. Those of a run are played here: each frame
 * UpdateInGameDialogue waits for the timer, the typing and the voice of the current subtitle, then
 * shows the next line or hides the label. Those of the menus are only stored; the front one stays
 * in place until NextMenuDialogue or ClearMenuDialogue removes it. Both kinds share the
 * formatting, the typing speed and the voice lookup at the end.
 */
#include "tutorial/dialogue/DialogueManager.h"

#include "foundation/TextHelper.h"
#include "level/run/Level.h"
#include "presentation/animation/pulses/AnimationTextAppear.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIController.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/run/TimeScaleManager.h"

ENUMERATION(TalkingPerson, Torvek, Lunsa)
COMPONENT(DialogueManager, Component, TimePerCharacter, TimeAfterEveryCharacter, TorvekColor, LunsaColor,
          IsGameDialogueCompleted, IsMenuDialogueCompleted)

void DialogueManager::OnWake() {
    Singleton::OnWake();
    TranslationSystem::Instance().OnLanguageChanged.Add(this, [this] {
        // The kept line is formatted anew in the new language. Typing duration and timer stay as
        // they were worked out for the old text.
        if (SubtitleText().Node().IsActiveSelf()) SubtitleText().SetText(FormatDialogueText(_subtitle, true));
    });
}

// ---- in a run ----

RichTextLabel& DialogueManager::SubtitleText() { return *UIController::Instance()->InGameMenu->LabelSubtitle; }

AnimationTextAppear& DialogueManager::SubtitleAnimation() {
    return *UIController::Instance()->InGameMenu->AnimationSubtitle;
}

bool DialogueManager::ShowInGameDialogue(TalkingPerson person, const std::string& text) {
    // The block turns away new lines only; those already queued still play.
    if (BlockNewInGameDialogue) return false;
    _inGameDialogues.push_back({person, text});
    return true;
}

void DialogueManager::ClearInGameDialogue() {
    _inGameDialogues.clear();
    _inGameDisplayTimer = 0;
    SubtitleAnimation().Stop();
    SubtitleText().Node().SetActive(false);
    // The voice outlives the label unless it is stopped here, and a voice that still plays would
    // hold back the next subtitle.
    if (!_lastVoiceOverSoundID.empty()) SoundManager::Instance()->StopSound(_lastVoiceOverSoundID);
}

bool DialogueManager::IsGameDialogueCompleted() const {
    // The label stays active while the last line is held, so an empty queue alone does not mean
    // that the speaker is done. A paused game counts as not completed either.
    if (!_inGameDialogues.empty() || SubtitleText().Node().IsActiveSelf()) return false;
    return !TimeScaleManager::Instance()->IsPaused() && !IsVoicePlaying();
}

bool DialogueManager::IsVoicePlaying() const {
    return !_lastVoiceOverSoundID.empty() && SoundManager::Instance()->IsPlaying(_lastVoiceOverSoundID);
}

void DialogueManager::UpdateInGameDialogue() {
    _inGameDisplayTimer -= Time::Delta();
    // The slowest of the three decides. A long voice keeps the subtitle up after the timer has run
    // out, and a short one does not cut the typing off.
    if (_inGameDisplayTimer >= 0 || SubtitleAnimation().IsPlaying() || IsVoicePlaying()) return;
    // With nothing left in the queue this hides the label, which IsGameDialogueCompleted waits
    // for.
    SubtitleText().Node().SetActive(!_inGameDialogues.empty());
    if (_inGameDialogues.empty()) return;
    ShowSubtitle(_inGameDialogues.front());
    _inGameDialogues.pop_front();
}

void DialogueManager::ShowSubtitle(const Dialogue& line) {
    constexpr float SilenceAfterVoice = 1;  // seconds
    _subtitle = line;
    const std::string text = FormatDialogueText(line, true);
    const std::optional<float> voiceLength = VoiceLength(line);
    SubtitleText().SetText(text);

    AnimationTextAppear& typing = SubtitleAnimation();
    typing.Duration = GetTextAppearDuration(text);
    typing.Sound = voiceLength ? AnimationTextAppear::TextSound::None : AnimationTextAppear::TextSound::Interval;
    typing.Play(true);

    if (voiceLength) {
        // The timer starts together with the voice: a clip of 3 seconds holds the line for 4.
        _inGameDisplayTimer = *voiceLength + SilenceAfterVoice;
        _lastVoiceOverSoundID = line.VoiceOverSoundID();
        SoundManager::Instance()->PlaySound(_lastVoiceOverSoundID);
    } else {
        // Typing time is included, as the timer starts with it. With the header's defaults, 20
        // characters give 0.05 * 20 = 1 second of typing and a timer of 1.05 * 20 = 21 seconds.
        _inGameDisplayTimer = (TimePerCharacter + TimeAfterEveryCharacter) * float(Utf16Length(text));
        // Otherwise IsVoicePlaying would go on asking about the voice of an earlier line.
        _lastVoiceOverSoundID.clear();
    }
}

void DialogueManager::PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay) {
    if (Level::Instance()->Theme() == ThemeManager::ThemeType::Tutorial) return;
    if (!byPassDelay && Time::Now() < _nextFlavorText) return;
    // Odds of 1 skip the roll; with odds of 0.25 a roll of 0.3 drops the call. A dropped call
    // leaves the delay untouched, so the next one may try at once.
    if (odds != 1 && Random::Value() > odds) return;
    if (IsVoicePlaying()) return;
    SoundManager::Instance()->PlaySound(soundID);
    // Calls that bypass the delay set it too, and so hold back the ordinary ones after them.
    _nextFlavorText = Time::Now() + _flavorTextDelay;
}

// ---- in the menus ----

void DialogueManager::ShowMenuDialogue(TalkingPerson person, std::string_view tutorialSection, int tutorialID,
                                       MenuDialogue::SpeakerPosition position, bool previousCharacterCanStay) {
    auto line = std::make_shared<MenuDialogue>();
    line->Speaker = person;
    // The key ends in the first letter of the speaker's name: section "Shop", ID 2 and Lunsa give
    // "TutorialMenu_Shop2_L". Two speakers with the same initial would share their keys.
    line->Message = fmt::format("TutorialMenu_{}{}_{}", tutorialSection, tutorialID, NameOf(person).front());
    line->Lesson = tutorialSection;
    line->Position = position;
    line->PreviousCharacterCanStay = previousCharacterCanStay;
    _menuDialogues.push_back(std::move(line));
}

std::shared_ptr<const MenuDialogue> DialogueManager::GetNextMenuDialogue() const {
    return _menuDialogues.empty() ? nullptr : _menuDialogues.front();
}

void DialogueManager::NextMenuDialogue() {
    if (!_menuDialogues.empty()) _menuDialogues.pop_front();
}

void DialogueManager::ClearMenuDialogue(std::string_view tutorialSection) {
    // This may take the front line away while its bubble stands; UIMenuDialogue then finds another
    // front line, or none, on its next update.
    std::erase_if(_menuDialogues, [&](const auto& line) { return line->Lesson == tutorialSection; });
}

// ---- how a line looks and sounds ----

std::string DialogueManager::FormatDialogueText(const Dialogue& dialogue, bool showSpeakerFontSprite) const {
    const std::string words = TranslationSystem::Instance().GetString(dialogue.Message);
    const std::string colored = TextHelper::ColorizeText(GetTalkingPersonColor(dialogue.Speaker), words);
    return showSpeakerFontSprite ? GetTalkingPersonFontSprite(dialogue.Speaker) + " " + colored : colored;
}

float DialogueManager::GetTextAppearDuration(std::string_view text) const {
    return TimePerCharacter * float(Utf16Length(text));
}

std::string DialogueManager::GetTalkingPersonFontSprite(TalkingPerson person) {
    switch (person) {
        case TalkingPerson::Torvek: return FontSprites::Torvek;
        case TalkingPerson::Lunsa: return FontSprites::Lunsa;
        default: return "";
    }
}

Color DialogueManager::GetTalkingPersonColor(TalkingPerson person) const {
    switch (person) {
        case TalkingPerson::Torvek: return TorvekColor;
        case TalkingPerson::Lunsa: return LunsaColor;
        default: return White;
    }
}

std::optional<float> DialogueManager::VoiceLength(const Dialogue& dialogue) {
    SoundManager& sounds = *SoundManager::Instance();
    if (!sounds.HasSound(dialogue.VoiceOverSoundID())) return {};
    AudioContainer& voice = *sounds.GetSound(dialogue.VoiceOverSoundID());
    voice.SetAudioClip();
    // A sound that is known but has no clip counts as no voice, so the line falls back to typing
    // sounds and, in a run, to the reading time.
    if (!voice.Source().Clip) return {};
    return voice.Source().Clip->Length();
}
