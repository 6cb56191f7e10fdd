#pragma once
#include <functional>
#include <map>

#include "app/script/ScriptFile.h"
#include "app/script/ScriptedHand.h"
#include "engine/core/Ref.h"
#include "engine/core/Time.h"

// Plays a script, between the frames of the game. A step that fails is logged as an error, and ends it.
class ScriptPlayer {
public:
    std::string PictureFolder;           // none: the stations are checked, but not drawn
    std::shared_ptr<ManualClock> Clock;  // the game's, for scripts that let hours pass

    explicit ScriptPlayer(ScriptFile script);  // throws std::runtime_error at a word that it does not know
    ScriptPlayer(const ScriptPlayer&) = delete;
    bool Advance();  // before each frame; false once it has ended
    bool HasEnded() const { return _steps.IsFinished(); }

private:
    using Step = Steps<> (ScriptPlayer::*)();
    static Step StepFor(const ScriptLine& line);
    Steps<> PlayAll();

    // ---- one for each verb; they read the present line ----
    Steps<> Tap();
    Steps<> Hold();
    Steps<> Drag();
    Steps<> Scroll();
    Steps<> Type();
    Steps<> Back();
    Steps<> Use();
    Steps<> Wait();
    Steps<> Patience();
    Steps<> Read();
    Steps<> Remember();
    Steps<> Count();
    Steps<> Expect();
    Steps<> Picture();
    Steps<> MayCut();
    Steps<> Call();
    Steps<> Later();
    Steps<> SetService();
    Steps<> Resize();
    Steps<> Event();
    Steps<> TimedEvent();

    Steps<> TapOnce();
    Steps<> TapUntil(std::string goal);
    Steps<> Until(std::string path, std::function<std::string(SceneObject*)> whyNot);
    Steps<> PressAtRest(std::string path, std::string (*whyNot)(const SceneObject*));
    void CheckLabels() const;
    void SavePictureAs(std::string_view name) const;

    const std::string& Word(size_t index) const;
    std::string WordsFrom(size_t index) const;
    float Number(size_t index) const;
    float SumFrom(size_t index) const;  // of numbers and remembered names, as in "coins - 6 * price"

    ScriptFile _script;
    Steps<> _steps;
    const ScriptLine* _line = nullptr;
    std::vector<std::string> _words;
    int64_t _frame = 0;   // the one that comes next
    int _patience = 600;  // frames that a step waits for its object
    ScriptedHand _hand;
    Ref<SceneObject> _found;  // by the last Until
    std::vector<std::string> _mayBeCut;
    std::map<std::string, float> _remembered;
};
