/*
 * Shared objects carry their own reference count: Ref owns one reference, Weak merely observes.
 * The last release() deletes the object. Weak asks a separate Life marker, which outlives the
 * object as long as watchers remain. The counters are plain integers, so references to one object
 * must not be changed from several threads at once.
 */
#pragma once

#include <cstddef>
#include <functional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine {

template <class T> class Ref;

// Counted base of everything the engine shares. An object starts with one reference, held by the
// Ref that make() returns, so a constructor may already hand out references to itself.
class Object
{
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    int referenceCount() const { return m_count; }

    void retain() { ++m_count; }
    void release()
    {
        if (--m_count == 0) {
            delete this;
        }
    }

    // Shared marker that Weak pointers watch; made on first use.
    struct Life
    {
        bool alive = true;
        int watchers = 0;
    };
    Life* life();

protected:
    bool hasTimers() const { return m_hasTimers; }

private:
    // schedule() sets m_hasTimers, so the destructor searches the timers just for objects that
    // ever had one.
    friend void schedule(struct TimerTarget, std::string_view, std::function<void(float)>, struct KeyedTimer);
    int m_count = 1;
    bool m_hasTimers = false;
    Life* m_life = nullptr;
};

// Owning reference.
template <class T> class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* p) : m_p(p) { hold(); }
    Ref(const Ref& o) : m_p(o.m_p) { hold(); }
    Ref(Ref&& o) noexcept : m_p(std::exchange(o.m_p, nullptr)) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>> Ref(const Ref<U>& o)
        : m_p(o.get())
    {
        hold();
    }
    ~Ref() { drop(); }
    // The by-value parameter serves copies and moves alike. The old object is released when o
    // goes, after m_p already holds the new one.
    Ref& operator=(Ref o) noexcept
    {
        std::swap(m_p, o.m_p);
        return *this;
    }

    // Takes over a reference that is already counted. Ref(p) would raise a new object's count from
    // 1 to 2, and it would never fall to 0.
    static Ref adopt(T* p)
    {
        Ref r;
        r.m_p = p;
        return r;
    }

    T* get() const { return m_p; }
    T* operator->() const { return m_p; }
    T& operator*() const { return *m_p; }
    explicit operator bool() const { return m_p != nullptr; }
    operator T*() const { return m_p; }

private:
    void hold()
    {
        if (m_p) {
            m_p->retain();
        }
    }
    void drop()
    {
        // m_p is cleared before the release, as a destructor run by it may come back to this Ref.
        if (T* p = std::exchange(m_p, nullptr)) {
            p->release();
        }
    }
    T* m_p = nullptr;
};

template <class T, class... Args> Ref<T> make(Args&&... args)
{
    return Ref<T>::adopt(new T(std::forward<Args>(args)...));
}

// Plain pointer that turns null when its object is deleted.
template <class T> class Weak
{
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* p) { set(p); }
    Weak(const Ref<T>& r) { set(r.get()); }
    Weak(const Weak& o) { set(o.get()); }
    Weak(Weak&& o) noexcept : m_p(std::exchange(o.m_p, nullptr)), m_life(std::exchange(o.m_life, nullptr)) {}
    ~Weak() { clear(); }
    Weak& operator=(Weak o) noexcept
    {
        std::swap(m_p, o.m_p);
        std::swap(m_life, o.m_life);
        return *this;
    }

    // m_p keeps the old address after the deletion, so the marker decides.
    T* get() const { return m_life && m_life->alive ? m_p : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    void set(T* p)
    {
        if (p) {
            m_p = p;
            m_life = p->life();
            ++m_life->watchers;
        }
    }
    void clear()
    {
        // The marker is freed by whoever leaves last: here if the object is dead, in ~Object if
        // nobody watches. A living object keeps its marker even with 0 watchers.
        if (m_life && --m_life->watchers == 0 && !m_life->alive) {
            delete m_life;
        }
        m_life = nullptr;
        m_p = nullptr;
    }
    T* m_p = nullptr;
    Object::Life* m_life = nullptr;
};

} // namespace engine
