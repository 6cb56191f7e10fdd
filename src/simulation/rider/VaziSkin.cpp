#include "simulation/rider/VaziSkin.h"

COMPONENT(VaziSkin, Component, VaziTextureAnimation, CurrentSkin)
