#pragma once
#include <string_view>

// Speaks and shows lines.
class DialogueManager {
public:
    static DialogueManager* Instance() { return nullptr; }

    // A remark in passing, at most one in 10 seconds unless it goes past that.
    void PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay) {}
};
