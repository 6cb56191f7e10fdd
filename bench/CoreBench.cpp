/*
 * Measures two mechanisms of the engine against plain C++ that does the same amount of work:
 * cloning a tree of objects against building such a tree by hand, and resuming tasks against
 * resuming bare coroutines. Both sides of a pair take their sizes from the same constants, so a
 * change there keeps them comparable. Setting up and clearing away are kept out of the timing
 * where they would blur the result.
 */
#include <coroutine>

#include "Ratio.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObjectAccess.h"
#include "engine/core/TaskRunner.h"

using namespace engine;

namespace {

class Part : public Component {
public:
    float Speed = 3, Weight = 1;
    bool Breaks = false;
    Color Paint;
    std::string Sound = "SFX/Game/Crate_Break";
    std::vector<float> Gears{1, 2, 3};
    Ref<Part> Next;
    Ref<SceneObject> Wheel;

    float Size() const { return _size; }
    void SetSize(float size) { _size = size; }

private:
    float _size = 1;
};

// ---- clones ----

constexpr int Nodes = 100;

// A tree with ten branches, each of ten nodes; every node has a component that names others.
SceneObject* MakeTemplate() {
    SceneObject* root = SceneObjectAccess::Make("Part0", true);
    std::vector<SceneObject*> all{root};
    for (int i = 1; i < Nodes; ++i) {
        SceneObject* object = SceneObjectAccess::Make("Part" + std::to_string(i), true);
        // Nodes 1 to 9 hang from the root, later ones from the node that their last digit names:
        // 37 goes under 7, and 40 under the root. A parent thus always exists before its child.
        SceneObjectAccess::Adopt(*object, *all[size_t(i < 10 ? 0 : i % 10)]);
        all.push_back(object);
    }
    for (SceneObject* object : all) object->Add<Part>();
    // A second loop, because the links need every Part to exist. Next forms a ring in which 99
    // leads back to 0, and Wheel lies seven ahead, so 95 names 2.
    for (size_t i = 0; i < all.size(); ++i) {
        all[i]->Get<Part>()->Next = all[(i + 1) % all.size()]->Get<Part>();
        all[i]->Get<Part>()->Wheel = all[(i + 7) % all.size()];
    }
    return root;
}

void CloneTemplate(benchmark::State& state) {
    SceneObject* original = MakeTemplate();
    for (auto _ : state) {
        SceneObject* copy = Clone(original);
        // Only the clone is timed. The copy is removed on every pass while the timer stands, so
        // copies do not pile up.
        state.PauseTiming();
        Destroy(copy);
        SceneObjectAccess::FreeDestroyed();
        state.ResumeTiming();
    }
    Destroy(original);
    SceneObjectAccess::FreeDestroyed();
}

// The same objects without an engine: plain nodes of the same size, and the same components.
struct PlainNode {
    std::string Name;
    PlainNode* Parent = nullptr;
    std::vector<PlainNode*> Children;
    std::vector<std::unique_ptr<Part>> Components;
    // Fills the node up to the size of a SceneObject, less the name, the two vectors and the
    // parent pointer. It is zeroed, so touching that memory is part of the cost.
    char Rest[sizeof(SceneObject) - sizeof(std::string) - 2 * sizeof(std::vector<int>) - sizeof(void*)] = {};
};

void MakeByHand(benchmark::State& state) {
    std::vector<std::unique_ptr<PlainNode>> all;
    // Room is taken before the timing starts and clear keeps it, so growing this vector is never
    // measured.
    all.reserve(Nodes);
    for (auto _ : state) {
        for (int i = 0; i < Nodes; ++i) {
            auto node = std::make_unique<PlainNode>();
            node->Name = "Part" + std::to_string(i);
            if (i > 0) {
                node->Parent = all[size_t(i < 10 ? 0 : i % 10)].get();
                node->Parent->Children.push_back(node.get());
            }
            node->Components.push_back(std::make_unique<Part>());
            node->Components[0]->SetSize(2);
            all.push_back(std::move(node));
        }
        // Has to wait until all nodes are made, since each points to the one after it and the last
        // to the first.
        for (size_t i = 0; i < all.size(); ++i)
            all[i]->Components[0]->Next = all[(i + 1) % all.size()]->Components[0].get();
        benchmark::DoNotOptimize(all.data());
        state.PauseTiming();
        all.clear();
        state.ResumeTiming();
    }
}

// ---- tasks ----

// Each pass resumes all tasks that wait; in a run that is dozens. One alone would mostly measure the pass.
constexpr int Together = 20, Resumes = 1000;

class Waiter : public Component {
public:
    Task Wait() {
        for (int i = 0; i < Resumes; ++i) co_await NextFrame();
    }
};

void ResumeTasks(benchmark::State& state) {
    Waiter* waiter = SceneObject::Create("waiter")->Add<Waiter>();
    for (auto _ : state) {
        for (int i = 0; i < Together; ++i) waiter->StartTask(waiter->Wait());
        for (int i = 0; i < Resumes; ++i) TaskRunner::Resume();
    }
    Destroy(&waiter->Node());
    SceneObjectAccess::FreeDestroyed();
}

// The least a coroutine needs to be resumed from outside. The handle does not own the frame: it
// outlives the Bare that carried it and lasts until somebody calls destroy.
struct Bare {
    struct promise_type {
        Bare get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
        std::suspend_always initial_suspend() noexcept { return {}; }  // whoever makes it starts it, as with a task
        // Stopping here keeps the frame alive after the body has ended. Otherwise it would free
        // itself, and the later destroy would hit freed memory.
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
    std::coroutine_handle<promise_type> Handle;
};
Bare WaitBare() {
    for (int i = 0; i < Resumes; ++i) co_await std::suspend_always();
}

void ResumeBare(benchmark::State& state) {
    for (auto _ : state) {
        std::vector<std::coroutine_handle<>> all;
        for (int i = 0; i < Together; ++i) all.push_back(WaitBare().Handle);
        benchmark::DoNotOptimize(all.data());  // or the compiler sees through them and leaves nothing to measure
        // One more than Resumes: the first resume only starts the body, and the other 1,000 each
        // leave one await, the last running on to the final suspension. Resuming once more would
        // be undefined.
        for (int i = 0; i <= Resumes; ++i)
            for (std::coroutine_handle<> bare : all) bare.resume();
        for (std::coroutine_handle<> bare : all) bare.destroy();
    }
}

}  // namespace

COMPONENT(Part, Component, Speed, Weight, Breaks, Paint, Sound, Gears, Next, Wheel, Size, SetSize)
COMPONENT(Waiter, Component)

RATIO("cloning a template of 100 nodes", "making its objects by hand", 4, CloneTemplate, MakeByHand);
RATIO("starting tasks and resuming each 1,000 times", "bare coroutines", 2, ResumeTasks, ResumeBare);
