/*
 * Finds scene objects by path and tells in words why a player could not see, touch or use one. The
 * three questions build on each other: WhyUnusable first asks WhyUnreachable, which first asks
 * WhyHidden, and an empty answer means that nothing stands in the way. Touch is tested at the
 * object's middle on the screen.
 */
#include "app/script/ScreenObjects.h"

#include "engine/input/Input.h"
#include "presentation/animation/AnimatedContent.h"
#include "presentation/animation/AnimationInOut.h"
#include "presentation/windows/UIWindow.h"

namespace ScreenObjects {

namespace {

constexpr float FaintestSeen = 0.01f;  // of alpha and scale

std::vector<SceneObject*> SceneRoots() {
    std::vector<SceneObject*> roots;
    // Only a search over all scenes also comes by those that survive them.
    for (Component* component : Scenes::FindAll<Component>(Inactive::Include)) {
        SceneObject* root = component->Node().Root();
        if (std::ranges::find(roots, root) == roots.end()) roots.push_back(root);
    }
    return roots;
}

// The object itself counts, then its children, depth first. Trees can overlap when one match lies
// within another, hence the check for duplicates.
void CollectNamed(SceneObject& object, std::string_view name, std::vector<SceneObject*>& found) {
    if (object.Name() == name && std::ranges::find(found, &object) == found.end()) found.push_back(&object);
    for (SceneObject* child : object.Children()) CollectNamed(*child, name, found);
}

// Those in these trees that one step of a path means.
std::vector<SceneObject*> Matching(const std::vector<SceneObject*>& trees, std::string_view step) {
    const size_t bracket = step.find('[');
    std::vector<SceneObject*> found;
    for (SceneObject* tree : trees) CollectNamed(*tree, step.substr(0, bracket), found);
    if (bracket == step.npos) return found;

    // Counts from 1 and among active objects only: Button[2] is the second active Button. Text
    // that is no number becomes 0 and finds nothing. Without a bracket, inactive ones are returned
    // too.
    const size_t number = size_t(std::atoi(std::string(step.substr(bracket + 1)).c_str()));
    std::erase_if(found, [](const SceneObject* object) { return !object->IsActive(); });
    if (number < 1 || number > found.size()) return {};
    return {found[number - 1]};
}

// A UIWindow decides alone; AnimatedContent is asked only where there is none. One that is still
// animating is not closed.
bool IsClosedWindow(const SceneObject& object) {
    if (const auto* window = object.Get<UIWindow>()) return !window->IsVisibleOrAnimating();
    const auto* content = object.Get<AnimatedContent>();
    return content && !content->IsVisibleOrAnimating();
}

}  // namespace

// Each step searches at any depth below the matches of the one before, so "Shop/Buy" also finds a
// Buy several levels down.
std::vector<SceneObject*> FindAll(std::string_view path) {
    std::vector<SceneObject*> trees = SceneRoots();
    while (true) {
        const size_t slash = path.find('/');
        std::vector<SceneObject*> found = Matching(trees, path.substr(0, slash));
        if (slash == path.npos) return found;
        path.remove_prefix(slash + 1);
        trees.clear();
        for (const SceneObject* object : found) std::ranges::copy(object->Children(), std::back_inserter(trees));
    }
}

// Prefers one that can be seen. Failing that, the first match is returned, so that a caller can
// still ask why it is hidden; null means no match.
SceneObject* Find(std::string_view path) {
    const std::vector<SceneObject*> all = FindAll(path);
    for (SceneObject* object : all)
        if (WhyHidden(object).empty()) return object;
    return all.empty() ? nullptr : all.front();
}

std::string PathOf(const SceneObject& object) {
    return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

std::string WhyHidden(const SceneObject* object) {
    if (!object) return "does not exist";
    if (IsClosedWindow(*object)) return "is closed";
    // Switched off or faded out anywhere above hides the object as well, so the whole chain is
    // checked. Scale is looked at on the object alone, by amount, as a mirrored one is negative.
    for (const SceneObject* above = object; above; above = above->Parent()) {
        if (!above->IsActiveSelf()) return fmt::format("is hidden: {} is switched off", above->Name());
        const auto* group = above->Get<CanvasGroup>();
        if (group && group->IsOn() && group->Alpha < FaintestSeen)
            return fmt::format("is hidden: {} is faded out", above->Name());
    }
    return std::abs(object->Scale().x) < FaintestSeen ? "is hidden: it has shrunk to nothing" : "";
}

std::string WhyUnreachable(const SceneObject* object) {
    if (std::string why = WhyHidden(object); !why.empty()) return why;
    const Vector2 middle = MiddleOf(*object);
    if (!Rect{{0, 0}, Input::ScreenSize()}.Contains(middle)) return "lies outside of the screen";

    // What is hit may be part of the object, something unrelated, or something the object stands
    // on. The last is fine for a label, but not for a Selectable.
    const SceneObject* hit = Pointers::ElementAt(middle);
    if (hit && hit->IsBelow(object)) return {};
    // A label or a picture may leave the touch to what it stands on; a control may not.
    if (hit && !object->IsBelow(hit)) return "is covered by " + PathOf(*hit);
    if (!hit || object->Get<Selectable>()) return "takes no touch at its middle: is it scrolled out of its list?";
    return {};
}

std::string WhyUnusable(const SceneObject* object) {
    if (std::string why = WhyUnreachable(object); !why.empty()) return why;
    // There is an element here, because WhyUnreachable has a complaint whenever nothing is hit.
    // Searching upwards from it makes a label on a disabled button disabled too.
    const auto* control = Pointers::ElementAt(MiddleOf(*object))->GetInParents<Selectable>();
    return control && !control->IsInteractable() ? "is disabled" : "";
}

// In screen coordinates. Without a camera it gives (-1, -1), a point outside of the screen.
Vector2 MiddleOf(const SceneObject& object) {
    const Rectangle* rectangle = object.Rectangle();
    const Canvas* canvas = rectangle ? rectangle->Canvas() : nullptr;
    const Camera* camera = canvas ? canvas->ViewingCamera() : Camera::Main();
    const Vector2 middle = rectangle ? object.ToWorld(rectangle->Local().Center()) : object.Position();
    return camera ? camera->ToScreen(middle) : Vector2(-1, -1);
}

bool IsInMovingWindow(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto* window = above->Get<UIWindow>(); window && window->IsAnimating()) return true;
    return false;
}

bool IsAnyTransitionPlaying() {
    // Looping animations are left out, since waiting for them to finish would never end.
    return std::ranges::any_of(Scenes::FindAll<AnimationInOut>(), [](const AnimationInOut* transition) {
        return transition->IsPlaying() && !transition->Loop;
    });
}

}  // namespace ScreenObjects
