#pragma once
#include "devtools/inspector/rows/AbstractHierarchyItem.h"

// The row of a scene object in the tree. The inspector adds rows; each removes itself.
class ObjectHierarchyItem : public AbstractHierarchyItem {
public:
    Ref<engine::SceneObject> ButtonExpand, ExpandArrow, ToggleCheckMarkIsEnabled;
    Color ColorActive, ColorInactive;  // of the caption
    Ref<Image> ImageBackground;
    Color ColorSelected, ColorUnSelected;

    bool IsExpanded() const { return _isExpanded; }
    bool IsSelected() const { return _isSelected; }
    void SetSelected(bool selected);
    void SetIsEnabled(bool enabled, bool force);  // the mark alone

    // ---- for its controls ----
    void ToggleExpand();
    virtual void ToggleIsEnabled();
    virtual void Delete();
    void Inspect();

    void OnStart() override;
    void OnFrame() override;

protected:
    virtual void OnIsExpandedChanged();
    float WantedArrowAngle() const { return _isExpanded ? 90.f : 0.f; }
    void TurnArrow();

    float _currentExpandArrowAngle = 0;
    bool _isExpanded = false;

private:
    bool HasLostItsPlace() const;

    bool _isEnabled = false, _isSelected = false;
    Ref<engine::SceneObject> _listedBelow;  // the object's parent when the row was made
};
