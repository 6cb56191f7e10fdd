#pragma once
#include "engine/core/Component.h"
#include "engine/ui/text/TextBlock.h"
#include "foundation/Engine.h"

// A plain screen of a local service, over everything else.
class ServicePanel : public Component {
public:
    Ref<TextBlock> Title, Body;
    Ref<TextBlock> Values;  // of a list, beside the lines of its body
    float Seconds = 0;      // of real time until it goes by itself; 0: it stays

    using Lines = std::vector<std::pair<std::string, std::string>>;  // what, and its value
    static void ShowList(const std::string& title, const Lines& lines);
    static ServicePanel* ShowFilm(std::function<void()> onClosed);
    static ServicePanel* ShowOddJobs(std::function<void()> onClosed);
    static void Say(const std::string& text);  // goes by itself
    // Of lost progress. It stays through loading, until it is closed; the text may name the folder.
    static ServicePanel* Warn(const std::string& textKey, const std::string& folder = {});

    void SetText(const std::string& text) { Body->SetText(text); }
    void Close();
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static ServicePanel* Open(std::string_view name, const std::string& text, std::function<void()> onClosed = nullptr);
    std::function<void()> _onClosed;
    float _shownFor = 0;
};
