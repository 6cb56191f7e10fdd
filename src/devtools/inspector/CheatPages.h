#pragma once
#include "engine/core/Component.h"
#include "foundation/Engine.h"

// The pages of the developers' menu, all empty while it is switched off. In the inspector, an operation of a page
// gets a button when it is registered as (Win, InspectorButton("Win the run", 0, 92, 203, 95)).
class CheatsAchievements : public Component {};
class CheatsAdmin : public Component {};
class CheatsAnalytics : public Component {};
class CheatsBackend : public Component {};
class CheatsCelebration : public Component {};
class CheatsEquipment : public Component {};
class CheatsGame : public Component {};
class CheatsGameServices : public Component {};
class CheatsObjectives : public Component {};
class CheatsPlayer : public Component {};
class CheatsRewards : public Component {};
class CheatsShop : public Component {};
class CheatsSkins : public Component {};
class CheatsTutorial : public Component {};
