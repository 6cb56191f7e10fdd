#pragma once
#include <deque>

#include "engine/Engine.h"
#include "foundation/Singleton.h"
#include "tutorial/dialogue/Dialogue.h"

class AnimationTextAppear;

// All that the two characters say. It shows the lines of a run as subtitles, one after the other; those of the menus
// it only keeps, for UIMenuDialogue.
class DialogueManager : public Singleton<DialogueManager> {
public:
    using TalkingPerson = ::TalkingPerson;

    // Seconds for each character of a formatted line, tags included.
    float TimePerCharacter = 0.05f;     // to type it
    float TimeAfterEveryCharacter = 1;  // to read it, where no voice sets the pace
    Color TorvekColor = White, LunsaColor = White;

    bool BlockNewInGameDialogue = false;

    // ---- in a run ----
    bool ShowInGameDialogue(TalkingPerson person, const std::string& text);  // false: blocked
    bool IsGameDialogueCompleted() const;
    void ClearInGameDialogue();
    // A call without words. Unless it bypasses the delay, it keeps its distance from the last one.
    void PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay);

    // ---- in the menus ----
    void ShowMenuDialogue(TalkingPerson person, std::string_view tutorialSection, int tutorialID,
                          MenuDialogue::SpeakerPosition position, bool previousCharacterCanStay);
    bool IsMenuDialogueCompleted() const { return _menuDialogues.empty(); }
    std::shared_ptr<const MenuDialogue> GetNextMenuDialogue() const;  // the one on the screen, or none
    void NextMenuDialogue();
    void ClearMenuDialogue(std::string_view tutorialSection);  // its lines

    // ---- how a line looks and sounds ----
    std::string FormatDialogueText(const Dialogue& dialogue, bool showSpeakerFontSprite) const;
    float GetTextAppearDuration(std::string_view text) const;
    static std::string GetTalkingPersonFontSprite(TalkingPerson person);
    Color GetTalkingPersonColor(TalkingPerson person) const;
    static std::optional<float> VoiceLength(const Dialogue& dialogue);  // seconds; none: it has no voice

    void OnWake() override;
    void OnFrame() override { UpdateInGameDialogue(); }

private:
    static constexpr double _flavorTextDelay = 10;  // seconds

    static RichTextLabel& SubtitleText();
    static AnimationTextAppear& SubtitleAnimation();
    void UpdateInGameDialogue();
    void ShowSubtitle(const Dialogue& line);
    bool IsVoicePlaying() const;

    std::deque<Dialogue> _inGameDialogues;
    std::deque<std::shared_ptr<const MenuDialogue>> _menuDialogues;
    Dialogue _subtitle;                 // the last one that was shown
    float _inGameDisplayTimer = 0;      // left for it
    std::string _lastVoiceOverSoundID;  // of the last subtitle; empty when it had none
    double _nextFlavorText = 0;
};
