/*
 * Declares a log row that holds its own message and a reference to the controller which opens the
 * details.
 */
#pragma once
#include "devtools/inspector/HierarchyNavigatorController.h"

// One message of the log; a tap shows all of it.
class LogHierarchyItem : public Component, public PointerHandler {
public:
    Ref<RichTextLabel> LabelOutput;
    Ref<Image> ImageBackgroundColor;
    Color NormalColor, ErrorColor, WarningColor;

    void Init(HierarchyNavigatorController& controller, HierarchyNavigatorController::LogItem item);
    void ShowLogDetails();

    bool Handles(PointerEvent::Kind kind) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    Color ColorOf(LogType type) const;

    // Empty until Init, which has to come before any pointer event.
    Ref<HierarchyNavigatorController> _controller;
    // Kept whole, because the details need more than the text on the label.
    HierarchyNavigatorController::LogItem _item;
};
