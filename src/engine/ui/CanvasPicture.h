#pragma once
#include <memory>
#include <vector>

#include "engine/render/DrawList.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace engine {

// All that a canvas shows, in drawing order. Nothing is looked at anew while the tree rests, and
// triangles are kept from picture to picture.
class CanvasPicture {
public:
    explicit CanvasPicture(const Canvas& canvas);

    // An element came, went or changed its place among the others.
    void TreeChanged() { _treeIsOld = true; }
    // It was moved, turned or sized, with all below it.
    void Moved(Rectangle& rectangle);
    // In the canvas's frame.
    void Draw(DrawList& list);
    // The front element that receives the pointer here; a point in the canvas's frame.
    Graphic* At(Vector2 point);

private:
    // What holds for all below an object: the fading and switches of a group, the clip of a mask.
    struct Branch {
        const CanvasGroup* Group = nullptr;
        bool Clips = false;
        Matrix Frame{1};
        Rect Area;
        Rect Sight;  // nothing outside of it can be seen; in the canvas's frame
        int Above = 0;
        bool operator==(const Branch&) const = default;
    };
    struct Element {
        engine::Graphic* Graphic;
        Matrix Frame;  // to the canvas
        Rect Place;    // in its own frame
        int Branch;
        bool operator==(const Element&) const = default;
    };
    // How an element was drawn last.
    struct Look {
        Color Tint;
        const engine::Material* Material = nullptr;
        bool IsOutOfSight = false;
    };
    // A run of elements whose triangles are kept together.
    struct Section {
        engine::Recording Recording;
        bool IsOld = true;
        bool IsRehearsed = false;  // with these elements
    };
    static constexpr size_t SectionLength = 32;

    // What the groups above a canvas that lies below another one say.
    struct Surroundings {
        float Alpha = 1;
        bool ReceivesPointer = true;
    };
    Surroundings Above() const;

    // The next places in the lists, on a walk through the tree or through a part of it.
    struct Cursor {
        uint32_t Element = 0, Branch = 0;
    };
    // What an object takes over from those above it.
    struct Inherited {
        Rect Parent;
        int Branch = 0;
        bool IsBranchNew = false;  // or one above it
    };

    void Update();
    void WalkAll();
    Matrix FrameInCanvas(const SceneObject& node) const;
    void Visit(const SceneObject& node, const Matrix& frame, Inherited inherited);
    void Enter(const Branch& branch, Inherited& inherited);
    void Put(const Element& element, bool isBranchNew);
    void ReadComingGroups();
    const CanvasGroup* ComingGroupAround(int branch) const;
    Color TintOf(const Element& element) const;
    bool IsOld(size_t element) const;
    bool WaitsBehindMask(size_t element) const;
    bool Rehearse(Section& section, size_t first, size_t last);
    void Record(Section& section, size_t first, size_t last);
    void DrawElement(DrawList& list, const Element& element, Color tint, int& branch) const;
    void MoveClips(DrawList& list, int from, int to) const;
    bool LetsThrough(int branch, Vector2 point) const;

    const Canvas& _canvas;
    bool _treeIsOld = true;
    std::vector<Ref<Rectangle>> _moved;  // since the last walk
    Cursor _cursor;
    std::vector<Branch> _branches;
    std::vector<float> _alphas;  // of the branches, with all above
    std::vector<Element> _elements;
    std::vector<Look> _looks;  // of the elements
    std::vector<std::unique_ptr<Section>> _sections;
};

}  // namespace engine
