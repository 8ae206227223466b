// Signals: synchronous, in order of connection, safe to change, emit and destroy from within a handler.
#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <tuple>
#include <utility>
#include <vector>

// Whoever receives signals or waits for something derives from this: when it is gone, it is not called any more.
class Owner {
public:
    Owner() = default;
    Owner(const Owner&) {}
    Owner& operator=(const Owner&) { return *this; }
    virtual ~Owner() { retire(); }

    std::weak_ptr<const Owner*> life() const;          // expired: gone
    bool retired() const { return retired_; }

protected:
    void retire();                                     // gone for everybody from now on, though memory remains

private:
    mutable std::shared_ptr<const Owner*> life_;
    bool retired_ = false;
};

// A pointer to an Owner of type T that knows when it is gone.
template <class T> class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* object) : object_(object) {
        if (object) life_ = object->life();
    }

    // From a pointer to its base, as a chain of settings may end with one; empty when it is another object.
    template <class Base> requires (!std::is_same_v<Base, T> && std::is_base_of_v<Base, T>)
    Handle(Base* object) : Handle(dynamic_cast<T*>(object)) {}

    T* get() const { return life_.expired() ? nullptr : object_; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    friend bool operator==(const Handle& a, const T* b) { return a.get() == b; }

private:
    T* object_ = nullptr;
    std::weak_ptr<const Owner*> life_;
};


using Connection = uint64_t;

template <class... Args> class Signal {
public:
    constexpr Signal() = default;

    // A handler may take fewer arguments than the signal has.
    template <class Handler> Connection connect(Handler handler) {
        return add({.call = wrap(std::move(handler))});
    }
    template <class Handler> Connection connect(const Owner* owner, Handler handler) {
        return add({.life = owner->life(), .owned = true, .call = wrap(std::move(handler))});
    }
    template <class Handler> Connection once(const Owner* owner, Handler handler) {
        return add({.life = owner->life(), .owned = true, .only_once = true, .call = wrap(std::move(handler))});
    }

    void disconnect(Connection id) {
        drop_where([=](const Slot& slot) { return slot.id == id; });
    }
    void disconnect(const Owner* owner) {
        drop_where([=](const Slot& slot) {
            auto life = slot.life.lock();
            return life && *life == owner;
        });
    }
    bool has_listeners() const {
        return slots_ && std::any_of(slots_->begin(), slots_->end(), [](auto& slot) { return slot->alive(); });
    }

    void emit(const Args&... args) const {
        if (!slots_) return;
        auto slots = slots_;                   // outlives a sender that dies in a handler
        const size_t count = slots->size();    // who joins meanwhile hears the next one
        ++slots->emitting;
        for (size_t i = 0; i < count; ++i) {
            auto slot = (*slots)[i];
            if (!slot->alive()) continue;
            if (slot->only_once) slot->gone = true;
            slot->call(args...);
        }
        --slots->emitting;
        sweep(*slots);
    }
    void operator()(const Args&... args) const { emit(args...); }

private:
    using Call = std::function<void(const Args&...)>;

    struct Slot {
        Connection id = 0;
        std::weak_ptr<const Owner*> life;
        bool owned = false, only_once = false, gone = false;
        Call call;

        bool alive() const { return !gone && !(owned && life.expired()); }
    };
    struct Slots : std::vector<std::shared_ptr<Slot>> {
        int emitting = 0;
    };

    template <class Handler> static Call wrap(Handler handler) {
        if constexpr (std::is_invocable_v<Handler&, const Args&...>) return handler;
        else return [handler = std::move(handler)](const Args&... args) mutable {
            call_with<sizeof...(Args) - 1>(handler, std::tuple<const Args&...>(args...));
        };
    }

    // With the first `count` arguments, or as many fewer as the handler takes.
    template <size_t count, class Handler, class All> static void call_with(Handler& handler, const All& all) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            if constexpr (std::is_invocable_v<Handler&, std::tuple_element_t<I, All>...>) handler(std::get<I>(all)...);
            else call_with<count - 1>(handler, all);
        }(std::make_index_sequence<count>());
    }

    Connection add(Slot slot) {
        static Connection last = 0;
        slot.id = ++last;
        if (!slots_) slots_ = std::make_shared<Slots>();
        slots_->push_back(std::make_shared<Slot>(std::move(slot)));
        return last;
    }

    template <class Test> void drop_where(Test goes) {
        if (!slots_) return;
        for (auto& slot : *slots_)
            if (goes(*slot)) slot->gone = true;
        sweep(*slots_);
    }

    static void sweep(Slots& slots) {
        if (slots.emitting > 0) return;
        std::vector<std::shared_ptr<Slot>> gone;   // handlers may own things: they die after the row is whole again
        for (auto& slot : slots)
            if (!slot->alive()) gone.push_back(slot);
        if (!gone.empty()) std::erase_if(slots, [](auto& slot) { return !slot->alive(); });
    }

    std::shared_ptr<Slots> slots_;   // made by the first connection, so that a signal at namespace scope works before
                                     // its file's turn has come at the start of the program
};
