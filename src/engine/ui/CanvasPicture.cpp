/*
 * Keeps the tree of a canvas as flat lists: elements in drawing order, each with the number of its
 * branch, and branches for the groups and masks around them. Update brings the lists up to date,
 * by one walk through the whole tree or only below what Moved has noted. Draw then records anew
 * just the sections in which something differs, while At goes through the same elements from the
 * end to find a hit. Both need the update first, since elements refer to their branches by number.
 */
#include "engine/ui/CanvasPicture.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/FrameTimes.h"
#include "engine/render/ArtMemory.h"

namespace engine {

namespace {

// Beyond their rectangle letters may reach this far, and their outlines this much farther.
constexpr float Overhang = 100, Coat = 12;
// When more have moved, one walk through the whole tree is as quick as one for each.
constexpr size_t MostMoved = 32;
// Sections in one picture: a long list is ready within a third of a second, and no frame pays for all of it.
constexpr int MostRehearsed = 2;

// Each step is multiplied on the right, so a point is scaled first, then tilted, turned and at
// last moved.
Matrix FrameOf(const SceneObject& node) {
    Matrix frame = glm::translate(Matrix(1), Vector3(node.LocalPosition(), 0));
    if (node.LocalRotation() != 0)
        frame = glm::rotate(frame, node.LocalRotation() * DegreesToRadians, Vector3(0, 0, 1));
    if (node.Tilt() != Vector2(0, 0)) {
        frame = glm::rotate(frame, node.Tilt().y * DegreesToRadians, Vector3(0, 1, 0));
        frame = glm::rotate(frame, node.Tilt().x * DegreesToRadians, Vector3(1, 0, 0));
    }
    return node.LocalScale() == Vector3(1, 1, 1) ? frame : glm::scale(frame, node.LocalScale());
}

// The upright box around a rectangle in its frame. One of 100 by 20 turned by 90 degrees has the
// halves 50 and 10, a reach of 10 and 50, and so a box of 20 by 100.
Rect BoundsOf(const Matrix& frame, const Rect& area) {
    Vector2 half = area.Size * 0.5f;
    Vector2 center(frame * Vector4(area.Min + half, 0, 1));
    Vector2 reach = glm::abs(Vector2(frame[0]) * half.x) + glm::abs(Vector2(frame[1]) * half.y);
    return {center - reach, reach * 2.f};
}

// Areas that do not meet give a size of 0, not a negative one.
Rect Common(const Rect& a, const Rect& b) {
    Vector2 min = glm::max(a.Min, b.Min);
    return {min, glm::max(glm::min(a.Max(), b.Max()) - min, Vector2(0, 0))};
}

bool Contains(const Matrix& frame, const Rect& area, Vector2 point) {
    // The frame is solved backwards for the point. With size 0 it is flat to the eye, and nothing
    // can be hit.
    Vector2 x(frame[0]), y(frame[1]), way = point - Vector2(frame[3]);
    float size = x.x * y.y - x.y * y.x;
    if (size == 0) return false;
    return area.Contains(Vector2(way.x * y.y - way.y * y.x, way.y * x.x - way.x * x.y) / size);
}

}  // namespace

CanvasPicture::CanvasPicture(const Canvas& canvas) : _canvas(canvas) { _moved.reserve(MostMoved); }

// ---- the tree ------------------------------------------------------------------------------------------------

void CanvasPicture::Moved(Rectangle& rectangle) {
    // A rectangle is noted once; the 33rd different one makes the whole tree old, and from then on
    // single ones no longer matter.
    if (_treeIsOld || std::find(_moved.begin(), _moved.end(), &rectangle) != _moved.end()) return;
    if (_moved.size() < MostMoved)
        _moved.push_back(&rectangle);
    else
        _treeIsOld = true;
}

void CanvasPicture::Update() {
    if (std::exchange(_treeIsOld, false)) {
        WalkAll();
    } else {
        for (const Ref<Rectangle>& moved : _moved) {
            if (!moved || !moved->IsOn()) continue;
            // Writes over the same places as the last walk did, which only works while the branch
            // has as many elements and branches as then. Whatever adds or removes some has to make
            // the whole tree old.
            _cursor = {moved->_entry.Element, moved->_entry.Branch};
            Visit(moved->Node(), FrameInCanvas(moved->Node()), {moved->Parent(), moved->_entry.BranchAbove});
        }
    }
    _moved.clear();
}

void CanvasPicture::WalkAll() {
    _cursor = {};
    // Everything lies below a first branch that only says what the view shows.
    Rect view = _canvas.IsFitted() ? _canvas.Rectangle()->Local() : Rect{{-1e9f, -1e9f}, {2e9f, 2e9f}};
    Inherited inherited{_canvas.Rectangle()->Parent()};
    Enter({.Sight = view}, inherited);
    Visit(_canvas.Node(), Matrix(1), inherited);

    // Only when the tree has become shorter. If the end falls between two sections, the one marked
    // here is dropped below.
    if (_cursor.Element < _elements.size())
        _sections[_cursor.Element / SectionLength]->IsOld = true;  // it lost its end
    _branches.resize(_cursor.Branch);
    _alphas.resize(_cursor.Branch);
    _elements.resize(_cursor.Element);
    _looks.resize(_cursor.Element);
    _sections.resize((_cursor.Element + SectionLength - 1) / SectionLength);
}

// The canvas's own frame is left out, as Canvas::Draw sets its world matrix on the list.
Matrix CanvasPicture::FrameInCanvas(const SceneObject& node) const {
    return &node == &_canvas.Node() ? Matrix(1) : FrameInCanvas(*node.Parent()) * FrameOf(node);
}

void CanvasPicture::Visit(const SceneObject& node, const Matrix& frame, Inherited inherited) {
    Rect place;
    if (Rectangle* rectangle = node.Rectangle()) {
        const auto& parts = rectangle->_parts;
        if (parts.Canvas && parts.Canvas != &_canvas) return;  // draws itself
        rectangle->_entry = {_cursor.Element, _cursor.Branch, inherited.Branch};
        place = rectangle->LocalIn(inherited.Parent);
        // A copy, since Enter may make the list grow and move.
        const Rect sight = _branches[size_t(inherited.Branch)].Sight;
        // The group comes before the graphic and the mask after it: a graphic fades with the group
        // of its own node, but is not clipped by the mask there.
        if (parts.Group) Enter({.Group = parts.Group, .Sight = sight, .Above = inherited.Branch}, inherited);
        if (parts.Graphic) Put({parts.Graphic, frame, place, inherited.Branch}, inherited.IsBranchNew);
        if (parts.Mask)
            Enter({.Clips = true,
                   .Frame = frame,
                   .Area = place,
                   .Sight = Common(sight, BoundsOf(frame, place)),
                   .Above = inherited.Branch},
                  inherited);
    }
    inherited.Parent = place;
    for (const SceneObject* child : node.Children())
        if (child->IsActive()) Visit(*child, frame * FrameOf(*child), inherited);
}

// Both are written over what the last walk found, so that only what differs is drawn anew.
void CanvasPicture::Enter(const Branch& branch, Inherited& inherited) {
    // An unchanged branch leaves IsBranchNew as it came from above. A changed one sets it for
    // everything below, whose elements hold only the branch's number and would otherwise seem the
    // same.
    size_t place = _cursor.Branch++;
    inherited.Branch = int(place);
    if (place == _branches.size())
        _branches.push_back(branch);
    else if (_branches[place] == branch)
        return;
    _branches[place] = branch;
    inherited.IsBranchNew = true;
}

void CanvasPicture::Put(const Element& element, bool isBranchNew) {
    size_t place = _cursor.Element++, section = place / SectionLength;
    if (section == _sections.size()) _sections.push_back(std::make_unique<Section>());
    if (place == _elements.size())
        _elements.emplace_back();
    else if (!isBranchNew && _elements[place] == element)
        return;
    // A moved element keeps the rehearsal; only another graphic in its place asks for a new one.
    if (_elements[place].Graphic != element.Graphic) _sections[section]->IsRehearsed = false;
    _elements[place] = element;
    _sections[section]->IsOld = true;
}

CanvasPicture::Surroundings CanvasPicture::Above() const {
    // Groups above the canvas are not in its branches, so their effect is gathered here: 0.5 below
    // 0.5 gives 0.25, and one that receives no pointer is enough to stop it.
    Surroundings above;
    for (const SceneObject* object = _canvas.Node().Parent(); object; object = object->Parent())
        if (const CanvasGroup* group = object->Rectangle() ? object->Rectangle()->_parts.Group : nullptr) {
            above.Alpha *= group->Alpha;
            above.ReceivesPointer &= group->ReceivesPointer;
        }
    return above;
}

// ---- drawing -------------------------------------------------------------------------------------------------

void CanvasPicture::Draw(DrawList& list) {
    Update();
    ReadComingGroups();
    _alphas[0] = Above().Alpha;
    // A branch has a higher number than the one above it, whose alpha is thus ready. A group of
    // 0.5 in one of 0.8 gives 0.4, and one that is still coming hides all below it.
    for (size_t i = 1; i < _branches.size(); ++i) {
        const CanvasGroup* group = _branches[i].Group;
        _alphas[i] = _alphas[size_t(_branches[i].Above)] * (!group ? 1 : group->_isComing ? 0 : group->Alpha);
    }
    int rehearsed = 0;
    for (size_t s = 0; s < _sections.size(); ++s) {
        size_t first = s * SectionLength, last = std::min(first + SectionLength, _elements.size());
        Section& section = *_sections[s];
        for (size_t i = first; i < last && !section.IsOld; ++i) section.IsOld = IsOld(i);
        if (section.IsOld) Record(section, first, last);
        if (!section.IsRehearsed && rehearsed < MostRehearsed && Rehearse(section, first, last)) ++rehearsed;
        if (!section.Recording.IsEmpty()) list.Add(section.Recording);
    }
}

void CanvasPicture::ReadComingGroups() {
    auto isComing = [](const Branch& branch) { return branch.Group && branch.Group->_isComing; };
    if (std::ranges::none_of(_branches, isComing)) return;
    std::vector<const CanvasGroup*> unread;
    for (size_t i = 0; i < _elements.size(); ++i) {
        const Element& element = _elements[i];
        const Texture* picture = element.Graphic->Alpha() > 0 ? element.Graphic->Picture() : nullptr;
        const CanvasGroup* group = picture && !WaitsBehindMask(i) ? ComingGroupAround(element.Branch) : nullptr;
        // The first picture that is not read yet settles it for the group, whose others are not
        // asked for in this frame.
        if (group && !std::ranges::count(unread, group) && !ArtMemory::ReadAhead(*picture)) unread.push_back(group);
    }
    // A group inside a coming one is not in the list, so it counts as come here; the alpha of 0
    // above hides it until the outer one has come.
    for (const Branch& branch : _branches)
        if (branch.Group) branch.Group->_isComing = std::ranges::count(unread, branch.Group);
}

// The outermost one: a card comes with its window.
const CanvasGroup* CanvasPicture::ComingGroupAround(int branch) const {
    const CanvasGroup* found = nullptr;
    for (; branch > 0; branch = _branches[size_t(branch)].Above)
        if (const CanvasGroup* group = _branches[size_t(branch)].Group; group && group->_isComing) found = group;
    return found;
}

Color CanvasPicture::TintOf(const Element& element) const {
    Color tint = element.Graphic->Tint();
    tint.A *= _alphas[size_t(element.Branch)];
    return tint;
}

bool CanvasPicture::IsOld(size_t element) const {
    const engine::Graphic& graphic = *_elements[element].Graphic;
    const Look& look = _looks[element];
    // Coming into sight is a change of place or branch, which Put has marked already.
    if (look.IsOutOfSight) return false;
    Color tint = TintOf(_elements[element]);
    if (tint.A <= 0 && look.Tint.A <= 0) return false;
    return tint != look.Tint || graphic.Material.get() != look.Material || graphic.IsChanged();
}

bool CanvasPicture::WaitsBehindMask(size_t element) const {
    const Element& waiting = _elements[element];
    int branch = waiting.Branch;
    while (branch > 0 && !_branches[size_t(branch)].Clips) branch = _branches[size_t(branch)].Above;
    const Rect sight = _branches[size_t(waiting.Branch)].Sight;
    return branch > 0 && !BoundsOf(waiting.Frame, waiting.Place).Overlaps(sight);
}

// Rows that are still to be scrolled into sight are drawn once for nothing. After that their texts are laid out and
// the recording has room for them, so that scrolling asks for no memory. Answers whether there were any.
bool CanvasPicture::Rehearse(Section& section, size_t first, size_t last) {
    section.IsRehearsed = true;
    bool isAnyWaiting = false;
    for (size_t i = first; i < last && !isAnyWaiting; ++i) isAnyWaiting = WaitsBehindMask(i);
    if (!isAnyWaiting) return false;

    DrawList& list = section.Recording.Start();
    int branch = 0;
    for (size_t i = first; i < last; ++i) DrawElement(list, _elements[i], White, branch);
    Record(section, first, last);
    return true;
}

void CanvasPicture::Record(Section& section, size_t first, size_t last) {
    section.IsOld = false;
    DrawList& list = section.Recording.Start();
    int branch = 0;
    for (size_t i = first; i < last; ++i) {
        const Element& element = _elements[i];
        Color tint = TintOf(element);
        auto isInSight = [&](Vector2 more) {
            Rect place{element.Place.Min - more, element.Place.Size + more * 2.f};
            return BoundsOf(element.Frame, place).Overlaps(_branches[size_t(element.Branch)].Sight);
        };
        // What slides right behind a mask, as the text of a field does, may be far longer than its rectangle.
        const SceneObject* parent = element.Graphic->Node().Parent();
        bool isSure = isInSight({0, 0}) || (parent && parent->Rectangle() && parent->Rectangle()->_parts.Mask);
        bool isNear = isSure || isInSight({Overhang, Overhang});
        // Kept for the skipped ones too, since IsOld compares with it. Only what is not even near
        // counts as out of sight, so a text that grows into sight is still noticed.
        _looks[i] = {tint, element.Graphic->Material.get(), !isNear};
        if (!isNear || tint.A <= 0) continue;
        element.Graphic->_changed = false;
        // Measured only when it is near but not surely seen. With a width of 200 and a preferred
        // 260 the spill is 60, and with the 12 of the outline 72: at a scale of 1, an element 80
        // beside the sight is left out, one 70 beside it is drawn.
        if (!isSure) {
            Vector2 spill = element.Graphic->PreferredSize(element.Place.Width()) - element.Place.Size;
            if (!isInSight(glm::max(spill, Vector2(0, 0)) + Coat)) continue;
        }
        DrawElement(list, element, tint, branch);
    }
    // Each recording begins and ends without clips, so a section can be recorded anew alone.
    MoveClips(list, branch, 0);
}

// `branch` is the one whose clips the list stands in.
void CanvasPicture::DrawElement(DrawList& list, const Element& element, Color tint, int& branch) const {
    const FrameTimes::Share share(element.Graphic->Class());
    // This may set the frame of a mask, so the element's own follows after it.
    MoveClips(list, std::exchange(branch, element.Branch), element.Branch);
    list.SetFrame(element.Frame);
    list.SetMaterial(element.Graphic->Material);
    list.SetTint(tint);
    element.Graphic->Draw(list);
}

// Branches are numbered after the one above them.
void CanvasPicture::MoveClips(DrawList& list, int from, int to) const {
    if (from == to) return;
    // The higher number is left first, as it cannot be above the lower. From 2, below 1, to 3,
    // below 0: 2 and 1 are popped if they clip, then 3 is pushed if it does.
    if (from > to) {
        if (_branches[size_t(from)].Clips) list.PopClip();
        return MoveClips(list, _branches[size_t(from)].Above, to);
    }
    const Branch& branch = _branches[size_t(to)];
    MoveClips(list, from, branch.Above);
    if (!branch.Clips) return;
    list.SetFrame(branch.Frame);
    list.PushClip(branch.Area);
}

// ---- hits ----------------------------------------------------------------------------------------------------

Graphic* CanvasPicture::At(Vector2 point) {
    if (!Above().ReceivesPointer) return nullptr;
    // A pointer may come before the next picture, when moves are still waiting.
    Update();
    for (size_t i = _elements.size(); i-- > 0;) {
        const Element& element = _elements[i];
        if (element.Graphic->ReceivesPointer && Contains(element.Frame, element.Place, point) &&
            LetsThrough(element.Branch, point))
            return element.Graphic;
    }
    return nullptr;
}

bool CanvasPicture::LetsThrough(int number, Vector2 point) const {
    // Goes up to branch 0, which has neither group nor mask; one refusal on the way is enough.
    while (number > 0) {
        const Branch& branch = _branches[size_t(number)];
        number = branch.Above;
        if (branch.Group && !branch.Group->ReceivesPointer) return false;
        if (branch.Clips && !Contains(branch.Frame, branch.Area, point)) return false;
    }
    return true;
}

}  // namespace engine
