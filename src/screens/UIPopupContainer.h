#pragma once

// Shows the popups, one at a time.
class UIPopupContainer {
public:
    static UIPopupContainer* Instance() { return nullptr; }

    bool HasVisiblePopup() const { return false; }
};
