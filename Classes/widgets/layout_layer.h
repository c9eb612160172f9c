#pragma once

#include "engine/button.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>

// What windows and dialogs share: a layout and its parts. Children that it lacks are skipped.
class LayoutLayer : public engine::Layer
{
protected:
    engine::Node* m_root = nullptr; // the layout loaded first

    engine::Node* load(const std::string& layout);
    template <class T> T* part(std::string_view name) const
    {
        return m_root ? m_root->find<T>(name) : nullptr;
    }
    engine::Text* setText(const std::string& name, const std::string& text);
    engine::Text* setText(const std::string& name, const char* key, const char* japanese);
    engine::Text* setText(const std::string& name, std::function<std::string()> tells); // and follows it
    void show(std::string_view name, bool visible) { showIn(m_root, name, visible); }
    static void showIn(engine::Node* parent, std::string_view name, bool visible);

    // --- buttons, with the usual press animation ---
    engine::Button* setButton(std::string_view name, std::function<void(engine::Widget*)> tapped);
    template <class Self>
    engine::Button* setButton(std::string_view name, void (Self::*tapped)(engine::Widget*))
    {
        return setButtonIn(m_root, name, tapped);
    }
    // The same deeper in the layout, or in another one.
    static engine::Button* setButtonIn(engine::Node* parent, std::string_view name,
                                       std::function<void(engine::Widget*)> tapped);
    template <class Self> engine::Button* setButtonIn(engine::Node* parent, std::string_view name,
                                                      void (Self::*tapped)(engine::Widget*))
    {
        auto* self = static_cast<Self*>(this);
        return setButtonIn(parent, name, [self, tapped](engine::Widget* sender) { (self->*tapped)(sender); });
    }
    static void wire(engine::Button& button, std::function<void(engine::Widget*)> tapped);
};
