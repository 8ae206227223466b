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

    std::weak_ptr<const Owner*> life() const;          // expired or null: gone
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
    Handle(T* object) : object_(object) { if (object) life_ = object->life(); }

    T* get() const {
        auto life = life_.lock();
        return life && *life ? object_ : nullptr;
    }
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
    // A handler may take fewer arguments than the signal has.
    template <class Handler> Connection connect(Handler handler) { return add({}, false, wrap(std::move(handler)), false); }
    template <class Handler> Connection connect(const Owner* owner, Handler handler) { return add(owner->life(), true, wrap(std::move(handler)), false); }
    template <class Handler> Connection once(const Owner* owner, Handler handler) { return add(owner->life(), true, wrap(std::move(handler)), true); }

    void disconnect(Connection id) {
        for (auto& slot : *slots_) if (slot->id == id) slot->gone = true;
        sweep();
    }
    void disconnect(const Owner* owner) {
        for (auto& slot : *slots_) {
            auto life = slot->life.lock();
            if (slot->owned && life && *life == owner) slot->gone = true;
        }
        sweep();
    }
    void disconnect_all() { for (auto& slot : *slots_) slot->gone = true; sweep(); }
    bool has_listeners() const { return std::any_of(slots_->begin(), slots_->end(), [](auto& s) { return s->alive(); }); }

    void emit(const Args&... args) const {
        auto slots = slots_;                           // outlives a sender that dies in a handler
        const size_t count = slots->size();            // who joins meanwhile hears the next one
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
    struct Slot {
        Connection id;
        std::weak_ptr<const Owner*> life;
        bool owned, only_once, gone = false;
        std::function<void(const Args&...)> call;
        bool alive() const {
            if (gone) return false;
            if (!owned) return true;
            auto held = life.lock();
            return held && *held;
        }
    };
    struct Slots : std::vector<std::shared_ptr<Slot>> { int emitting = 0; };

    template <class Handler> static std::function<void(const Args&...)> wrap(Handler handler) {
        if constexpr (std::is_invocable_v<Handler&, const Args&...>) return handler;
        else return [handler = std::move(handler)](const Args&... args) mutable { drop<sizeof...(Args) - 1>(handler, std::tuple<const Args&...>(args...)); };
    }
    template <size_t N, class Handler, class All> static void drop(Handler& handler, const All& all) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            if constexpr (std::is_invocable_v<Handler&, std::tuple_element_t<I, All>...>) handler(std::get<I>(all)...);
            else drop<N - 1>(handler, all);
        }(std::make_index_sequence<N>());
    }
    Connection add(std::weak_ptr<const Owner*> life, bool owned, std::function<void(const Args&...)> call, bool once) {
        static Connection last = 0;
        slots_->push_back(std::make_shared<Slot>(Slot{++last, std::move(life), owned, once, false, std::move(call)}));
        return last;
    }
    void sweep() const { sweep(*slots_); }
    static void sweep(Slots& slots) {
        if (slots.emitting == 0) std::erase_if(slots, [](auto& s) { return !s->alive(); });
    }

    std::shared_ptr<Slots> slots_ = std::make_shared<Slots>();
};
