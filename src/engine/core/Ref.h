#pragma once
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

namespace engine {

// What a Ref can name: scene objects and components.
class Object {
public:
    // Creation number: never used twice, and the order of creation.
    uint64_t Id() const { return _id; }
    bool IsDestroyed() const;

    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

protected:
    Object();
    virtual ~Object();
    // From here on every Ref to this object reads as none; the memory may live on.
    void Forget();

private:
    template <class T>
    friend class Ref;
    friend struct ObjectSlots;
    uint64_t _id;
    uint32_t _slot;
    uint32_t _generation;
};

// Which objects are alive. A slot is used again with a new generation.
struct ObjectSlots {
    static uint32_t* Generations;  // by slot
    static bool IsAlive(uint32_t slot, uint32_t generation) { return Generations[slot] == generation; }
};

inline bool Object::IsDestroyed() const { return !ObjectSlots::IsAlive(_slot, _generation); }

// It says which field the reference is, if it is one of a component.
struct NullReference : std::logic_error {
    explicit NullReference(const void* reference = nullptr);
};

// The way to hold another object beyond the current call. It reads as none once the object is
// destroyed; two of them are equal when they name the same object, living or not.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        const Object* object;
        if constexpr (std::is_base_of_v<Object, T>)
            object = target;
        else
            object = dynamic_cast<const Object*>(target);
        if (!object) throw std::logic_error("a reference needs a scene object or a component");
        _slot = object->_slot;
        _generation = object->_generation;
    }
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : _slot(other._slot), _generation(other._generation) {
        // Converting a pointer to a virtual base would read the object, so a dead one stays null.
        _target = other.Get();
    }

    T* Get() const { return ObjectSlots::IsAlive(_slot, _generation) ? _target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target) throw NullReference(this);
        return *target;
    }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return _slot == other._slot && _generation == other._generation;
    }
    bool operator==(std::nullptr_t) const { return !Get(); }
    template <class U>
        requires(!std::is_same_v<U, std::nullptr_t>)
    bool operator==(U* other) const {
        return other ? *this == Ref<U>(other) : !Get();
    }

    size_t Hash() const { return std::hash<uint64_t>()(uint64_t(_generation) << 32 | _slot); }

private:
    template <class U>
    friend class Ref;
    T* _target = nullptr;
    uint32_t _slot = 0;  // slot 0 is never alive
    uint32_t _generation = 1;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const { return ref.Hash(); }
};
