/*
 * Registers an overlay that changes sides by mirroring its content along x.
 */
#include "devtools/diagnostics/IPhoneXStencil.h"

COMPONENT(IPhoneXStencil, Component, Content, SwitchOrientation)
