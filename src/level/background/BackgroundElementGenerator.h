#pragma once
#include "level/background/Background.h"
#include "level/background/BackgroundElement.h"

// Strews pooled elements over the layer on whose object it sits, and gives them back.
class BackgroundElementGenerator : public Component {
public:
    static constexpr float DestroyDistance = 6000;  // from the camera

    Ref<::BackgroundLayer> BackgroundLayer;

    // None when it should not be made.
    template <class T>
    T* CreateElement(const Ref<T>& original) {
        if (!ShouldCreateElement(original)) return nullptr;
        T* element = PoolManager::Instance()->Create(original);
        _elements.push_back(element);
        SetToBackground(element);
        return element;
    }
    void CleanElements();

    virtual Vector2 GetElementPosition(ObjectBase& element) = 0;  // on the layer
    virtual bool ShouldDestroyElement(ObjectBase& element) = 0;
    virtual bool ShouldCreateElement(ObjectBase* element) { return BackgroundLayer && element; }
    virtual void SetToBackground(ObjectBase* element);

    void OnFrame() override { CleanElements(); }

private:
    std::vector<Ref<ObjectBase>> _elements;
};

// Pictures one after the other with gaps by chance, each made just before it comes into view.
class BackgroundSpritesElementGenerator : public BackgroundElementGenerator {
public:
    Ref<BackgroundElement> ElementTemplate;
    float MinYSpawnPosition = 0, MaxYSpawnPosition = 0;
    float MinXDistanceBetweenElement = 50, MaxXDistanceBetweenElement = 300;

    Vector2 GetElementPosition(ObjectBase& element) override;
    bool ShouldDestroyElement(ObjectBase& element) override;

    void OnStart() override;
    void OnFrame() override;

private:
    float _nextX = std::numeric_limits<float>::lowest();  // on the layer
};

// Stars that twinkle here and there.
class BackgroundStarGenerator : public BackgroundElementGenerator {
public:
    Ref<::Star> Star;
    Vector2 SpawnRegionSize{0, 0};

    Vector2 GetElementPosition(ObjectBase& element) override;
    bool ShouldDestroyElement(ObjectBase& element) override { return !element.Node().IsActive(); }

    void OnFrame() override;
};
