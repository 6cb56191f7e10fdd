#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

namespace engine {

// An ordered list of callbacks. Each belongs to an owner and disappears with it. During a call,
// callbacks may add (called from the next call on), remove (not called any more) and destroy, also
// the notice itself. A copy holds the listeners of the moment.
template <class... Args>
class Notice {
public:
    using Callback = std::function<void(Args...)>;

    Notice() = default;
    Notice(const Notice& other) {
        if (other._list) _list = std::make_shared<List>(*other._list), _list->Depth = 0;
    }
    Notice& operator=(const Notice& other) {
        if (this != &other) {
            Notice copy(other);
            std::swap(_list, copy._list);
        }
        return *this;
    }

    // Adding the same callback twice calls it twice. The number is for Remove.
    int Add(Ref<Object> owner, Callback callback) { return Add(owner, true, std::move(callback)); }
    template <class T, class R>
    int Add(T* owner, R (T::*operation)(Args...)) {
        return Add(owner, true, [owner, operation](Args... args) { (owner->*operation)(args...); });
    }
    // For listeners that live as long as the process.
    int AddForever(Callback callback) { return Add(nullptr, false, std::move(callback)); }

    void Remove(int number) {
        if (!_list) return;
        for (Entry& entry : _list->Entries)
            if (entry.Number == number) {
                entry.Number = 0;
                break;
            }
        _list->Tidy();
    }
    void RemoveAll(const Object* owner) {
        if (!_list) return;
        for (Entry& entry : _list->Entries)
            if (entry.Owned && entry.Owner == owner) entry.Number = 0;
        _list->Tidy();
    }
    void Clear() {
        if (!_list) return;
        for (Entry& entry : _list->Entries) entry.Number = 0;
        _list->Tidy();
    }
    bool IsEmpty() const {
        if (_list)
            for (const Entry& entry : _list->Entries)
                if (entry.IsAlive()) return false;
        return true;
    }

    void operator()(Args... args) const {
        if (!_list || _list->Entries.empty()) return;
        std::shared_ptr<List> list = _list;  // a listener may destroy the notice
        struct Depth {
            List& L;
            explicit Depth(List& l) : L(l) { ++L.Depth; }
            ~Depth() {
                --L.Depth;
                L.Tidy();
            }
        } depth(*list);
        size_t count = list->Entries.size();
        for (size_t i = 0; i < count; ++i) {
            if (!list->Entries[i].IsAlive()) continue;
            std::shared_ptr<Callback> call = list->Entries[i].Call;  // the list may grow meanwhile
            try {
                (*call)(args...);
            } catch (...) {
                Log::CaughtException("a notice's listener");
            }
        }
    }

private:
    struct Entry {
        Ref<Object> Owner;
        bool Owned;
        int Number;  // 0 once removed
        std::shared_ptr<Callback> Call;
        bool IsAlive() const { return Number && (!Owned || Owner); }
    };
    struct List {
        std::vector<Entry> Entries;
        int Depth = 0;
        int LastNumber = 0;
        void Tidy() {
            if (Depth == 0) std::erase_if(Entries, [](const Entry& e) { return !e.IsAlive(); });
        }
    };

    int Add(Ref<Object> owner, bool owned, Callback callback) {
        if (!_list) _list = std::make_shared<List>();
        _list->Entries.push_back({owner, owned, ++_list->LastNumber, std::make_shared<Callback>(std::move(callback))});
        return _list->LastNumber;
    }

    std::shared_ptr<List> _list;
};

}  // namespace engine
