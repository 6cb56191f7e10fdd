#include "screens/main/settings/PopupCredits.h"

#include "platform/Device.h"

COMPONENT(PopupCredits, PopupBase, LabelCredits)

void PopupCredits::OnPointerClick(const PointerEvent& event) {
    // Lines that are scrolled out of sight lie behind the frame.
    if (event.WasDragged || event.Hit != &LabelCredits->Node()) return;
    const std::string address = LabelCredits->LinkAt(event.Position);
    if (!address.empty()) Device::Current().OpenAddress(address);
}
