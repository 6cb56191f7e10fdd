#pragma once
#include "backend/records/Records.h"
#include "engine/core/Notice.h"
#include "foundation/Failure.h"
#include "foundation/IManager.h"
#include "foundation/Singleton.h"
#include "platform/Answer.h"

// What the managers of the progression have in common. Each mirrors some of the backend's records and wraps the
// requests that change them:
//
//   SkinsManager::Instance()->UnlockSkin(id, {this, [this] { Redraw(); }}, Popup);
//
// A manager has applied the reply before the caller hears of it, and a failure changes nothing. An operation
// that may refuse by itself returns whether a request went out; after `false` nobody answers, so a screen
// puts up its wait window only after `true`.

using FailureAnswer = Answer<const Failure&>;

// Lists are fetched anew by the server's clock, which also goes on while the game sleeps; at this time never.
constexpr DateTime NoRefresh{DateTime::MaxTicks};

class IRoutine;

namespace engine {
class Sprite;
}
