// The hooks of each frame.
#include "engine/core/Scene.h"
#include "engine/core/SceneObjectAccess.h"

namespace engine {

namespace {

// The components with one of the frame's hooks, in creation order. Only those that are on cost
// anything: whoever is found switched off drops out, and joins again when it comes back.
class PassList {
public:
    void Join(Component& component) { _coming.push_back({component.Id(), &component}); }

    // Takes in who has joined. Whoever comes during a pass thus waits for the next one.
    void Arrive() {
        if (_coming.empty()) return;
        auto older = [](const Item& a, const Item& b) { return a.Id < b.Id; };
        std::sort(_coming.begin(), _coming.end(), older);
        // Merged from the back, in place: most belong at the end.
        size_t from = _items.size(), next = _coming.size();
        _items.resize(from + next);
        for (size_t to = _items.size(); next > 0;) {
            bool isOlder = from > 0 && older(_coming[next - 1], _items[from - 1]);
            _items[--to] = isOlder ? _items[--from] : _coming[--next];
        }
        _coming.clear();
    }

    // Calls `take` for each; it answers false when the component drops out.
    template <class F>
    void Walk(F take) {
        size_t kept = 0;
        for (size_t i = 0; i < _items.size(); ++i) {
            Item item = _items[i];
            Component* component = item.Target;
            if (!component || !take(*component)) continue;
            _items[kept++] = item;
        }
        _items.resize(kept);
    }

private:
    struct Item {
        uint64_t Id;
        Ref<Component> Target;
    };
    std::vector<Item> _items, _coming;
};

enum : uint8_t { StepBit = 1, FrameBit = 2, LateFrameBit = 4 };

struct Lists {
    PassList Steps, Frames;
    std::map<int, PassList> LateFrames;  // by late order
    std::vector<Ref<Component>> Starting, StartingNow;
};
Lists& PassLists() {
    static Lists& lists = *new Lists;
    return lists;
}

}  // namespace

void SceneObjectAccess::JoinPasses(Component& component) {
    const ClassInfo& type = component.Class();
    Lists& all = PassLists();
    if (!component._started && (type.Hooks & HookStart)) all.Starting.push_back(&component);
    auto join = [&](Hook hook, uint8_t bit, PassList& list) {
        if (!(type.Hooks & hook) || (component._passes & bit)) return;
        component._passes |= bit;
        list.Join(component);
    };
    join(HookPhysicsStep, StepBit, all.Steps);
    join(HookFrame, FrameBit, all.Frames);
    join(HookLateFrame, LateFrameBit, all.LateFrames[type.LateOrder]);
}

void SceneObjectAccess::RunStarts() {
    Lists& all = PassLists();
    while (!all.Starting.empty()) {  // starting makes others that start
        std::swap(all.Starting, all.StartingNow);
        std::erase_if(all.StartingNow, [](const Ref<Component>& c) { return !c; });
        std::sort(all.StartingNow.begin(), all.StartingNow.end(),
                  [](const auto& a, const auto& b) { return a->Id() < b->Id(); });
        for (const Ref<Component>& component : all.StartingNow) {
            // One that is switched off again is listed anew when it comes back.
            if (!component || component->_started || !component->_on) continue;
            component->_started = true;
            Guarded(*component, [](Component& c) { c.OnStart(); });
        }
        all.StartingNow.clear();
    }
}

void SceneObjectAccess::Run(Pass pass) {
    RunStarts();
    Lists& all = PassLists();
    auto run = [](PassList& list, uint8_t bit, auto call) {
        list.Walk([&](Component& component) {
            if (!component._on) return component._passes &= uint8_t(~bit), false;
            // One that was listed before may come back during the pass, without ever having started.
            if (component._started || !(component.Class().Hooks & HookStart)) Guarded(component, call);
            return true;
        });
    };
    switch (pass) {
        case Pass::PhysicsStep:
            all.Steps.Arrive();
            return run(all.Steps, StepBit, [](Component& c) { c.OnPhysicsStep(); });
        case Pass::Frame: all.Frames.Arrive(); return run(all.Frames, FrameBit, [](Component& c) { c.OnFrame(); });
        case Pass::LateFrame:
            for (auto& [order, list] : all.LateFrames) list.Arrive();
            for (auto& [order, list] : all.LateFrames) run(list, LateFrameBit, [](Component& c) { c.OnLateFrame(); });
    }
}

namespace {
template <class F>
void Tell(Hook hook, F call) {
    std::vector<Ref<Component>> all;
    for (Component* component : Scenes::FindAll<Component>())
        if (component->Class().Hooks & hook) all.push_back(component);
    for (const Ref<Component>& component : all)
        if (component && component->Node().IsActive()) SceneObjectAccess::Guarded(*component, call);
}
}  // namespace

void SceneObjectAccess::TellPaused(bool paused) {
    Tell(HookAppPaused, [=](Component& c) { c.OnAppPaused(paused); });
}
void SceneObjectAccess::TellFocus(bool focus) {
    Tell(HookAppFocus, [=](Component& c) { c.OnAppFocus(focus); });
}

}  // namespace engine
