#pragma once
#include <deque>

#include "engine/Engine.h"
#include "foundation/Singleton.h"

class ComponentHierarchyItem;
class LogHierarchyItem;
class ObjectHierarchyItem;

// The inspector: a window over the running game with the scene's tree, the components of one object, and the log.
class HierarchyNavigatorController : public Singleton<HierarchyNavigatorController> {
public:
    struct LogItem {
        std::string Output, StackTrace;
        LogType Type{};
        engine::DateTime DateTime;

        std::string GetFormatedDateTime() const;  // 9:05:00
    };

    static constexpr size_t NB_MAX_LOG_ITEMS = 100;
    inline static const std::string PREFERENCE_SHOW_PRIVATE = "HierarchyNavigator_ShowPrivate";
    inline static const std::string PREFERENCE_SHOW_PROPERTIES = "HierarchyNavigator_ShowProperties";

    Ref<SceneObject> Content;  // the whole window; starts hidden
    Ref<ObjectHierarchyItem> TemplateObjectHierarchyItem;
    Ref<ComponentHierarchyItem> TemplateComponentHierarchyItem;
    Ref<SceneObject> HierarchyContentParent, InspectorContentParent;
    Ref<RichTextLabel> LabelInspector;
    Ref<SceneObject> SelectedObjectAtStart;
    Ref<RichTextLabel> LabelButtonDefault;  // a child of its button
    Ref<Rectangle> RectHierarchy, RectInspector;
    Ref<Rectangle> RectHierarchySplitView, RectInspectorSplitView, RectFullView;  // places that those two take
    Ref<SceneObject> ButtonBackToHierarchy;
    Ref<Toggle> ToggleShowPrivate, ToggleShowProperties;

    Ref<SceneObject> LogWindow;
    Ref<LogHierarchyItem> TemplateLogHierarchyItem;  // stands in the list
    Ref<SceneObject> LogDetails;
    Ref<Image> LogDetailsBackground;
    Ref<InputField> LabelLogOutput, LabelLogStackTrace;
    Ref<RichTextLabel> LabelLogTime;
    Vector2 LogListPressDownPosition{0, 0};  // pixels

    static bool IsOpen() { return Instance() && Instance()->IsVisible(); }
    bool IsVisible() const { return _isVisible; }
    void SetVisible(bool visible);

    // ---- objects ----
    void InspectSceneObject(SceneObject* object);
    void InspectDefaultSceneObject() { InspectSceneObject(SelectedObjectAtStart); }
    void DeselectInspectedSceneObject() { InspectSceneObject(nullptr); }
    bool CurrentInspectedItemIsCheatItem() const;
    ObjectHierarchyItem* GetItemAssociatedToSceneObject(const SceneObject* object) const;
    ComponentHierarchyItem* GetItemAssociatedToComponent(const Object* component) const;

    // ---- what must stay; the log says why ----
    static bool IsShownBy(const Object& target);  // the inspector, too
    static bool MustStay(const SceneObject& object);

    // ---- which members show ----
    void OnSettingShowPrivateChanged();
    void OnSettingShowPropertiesChanged();
    static bool IsPropertyAlwaysShown(std::string_view name);

    // ---- log ----
    bool IsLogWindowVisible() const { return LogWindow->IsActive(); }
    void SetLogWindowVisible(bool visible) { LogWindow->SetActive(visible); }
    bool TrackLog() const { return _trackLogs; }  // also while the window is hidden
    void SetTrackLog(bool track);
    void HandleLog(std::string output, std::string stackTrace, LogType type);
    void ClearLogMessages();  // those that were never shown stay
    void ShowLogDetails(const LogItem& item, Color background);

    void OnEnabled() override { ListenToLog(_trackLogs); }
    void OnDisabled() override { ListenToLog(false); }
    void OnFrame() override;

private:
    void Init();
    void FindAndCreateUnexistingHierarchyItems(SceneObject* root);
    ObjectHierarchyItem* CreateObjectItem(SceneObject& object);
    void RefreshCurrentInspectedItem();
    void ListComponent(Object& component, std::string_view typeName);
    void RefreshViewFormat();
    void ListenToLog(bool listen);
    void RefreshLogMessages();
    LogHierarchyItem* TakeLogRow();

    bool _isVisible = false, _trackLogs = false;
    std::optional<int> _logListener;
    Ref<SceneObject> _currentInspectedItem;
    std::vector<Ref<ObjectHierarchyItem>> _lstObjectHierarchyItems;  // as created, not as shown
    std::vector<Ref<ComponentHierarchyItem>> _lstObjectComponentItems;
    std::deque<LogItem> _lstLogItemsToInstantiate;  // oldest first, as the next
    std::deque<Ref<LogHierarchyItem>> _lstLogItems;
};
