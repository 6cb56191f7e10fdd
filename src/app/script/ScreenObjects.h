#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "foundation/Engine.h"

// The objects on the screen as a player finds them. Each Why... is empty when all is well, else the end of a sentence.
namespace ScreenObjects {

// "Shop/Card[2]/ButtonBuy": each name stands anywhere below the one before; [2] is the second that shows.
std::vector<SceneObject*> FindAll(std::string_view path);  // in drawing order
SceneObject* Find(std::string_view path);                  // the first that shows, else the first, else none
std::string PathOf(const SceneObject& object);

std::string WhyHidden(const SceneObject* object);
std::string WhyUnreachable(const SceneObject* object);  // for a touch at its middle
std::string WhyUnusable(const SceneObject* object);     // the same, or the control there is disabled

Vector2 MiddleOf(const SceneObject& object);  // in pixels
bool IsInMovingWindow(const SceneObject& object);
bool IsAnyTransitionPlaying();

}  // namespace ScreenObjects
