/*
 * Fills a log row with a message and the colour of its type, and opens the message's details when
 * the row is tapped. Init must run first, since the pointer methods and ShowLogDetails use the
 * controller it stores.
 */
#include "devtools/inspector/rows/LogHierarchyItem.h"

COMPONENT(LogHierarchyItem, Component, LabelOutput, ImageBackgroundColor, NormalColor, ErrorColor, WarningColor)

void LogHierarchyItem::Init(HierarchyNavigatorController& controller, HierarchyNavigatorController::LogItem item) {
    _controller = &controller;
    _item = std::move(item);
    LabelOutput->SetText(_item.Output);
    ImageBackgroundColor->SetColor(ColorOf(_item.Type));
}

Color LogHierarchyItem::ColorOf(LogType type) const {
    // Any type other than Information and Warning gets the error colour.
    if (type == LogType::Information) return NormalColor;
    return type == LogType::Warning ? WarningColor : ErrorColor;
}

void LogHierarchyItem::ShowLogDetails() { _controller->ShowLogDetails(_item, ImageBackgroundColor->GetColor()); }

bool LogHierarchyItem::Handles(PointerEvent::Kind kind) const {
    return kind == PointerEvent::Kind::Down || kind == PointerEvent::Kind::Up;
}

void LogHierarchyItem::OnPointerDown(const PointerEvent& event) {
    // Kept in the controller, so the release is measured from the last press on any row.
    _controller->LogListPressDownPosition = event.Position;
}

void LogHierarchyItem::OnPointerUp(const PointerEvent& event) {
    constexpr float LongestTap = 0.05f;  // of the screen's height; more scrolls the list
    if (!Pointers::WasPrimaryReleased()) return;
    // On a screen 1000 pixels high, a release less than 50 pixels from the press is a tap.
    float way = glm::distance(event.Position, _controller->LogListPressDownPosition);
    if (way < LongestTap * Input::ScreenSize().y) ShowLogDetails();
}
