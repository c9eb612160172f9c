/*
 * Gives windows and dialogs short ways to reach the parts of their layout. load comes first, as it
 * sets m_root, in which the other methods look up children by name; before that they find nothing.
 * Texts go on to the helpers in layout_helpers, while both kinds of button setup end in wire,
 * which connects the tap and the press animation.
 */
#include "widgets/layout_layer.h"

#include "records/localized_string.h"
#include "widgets/button_anm.h"
#include "widgets/layout_helpers.h"

engine::Node* LayoutLayer::load(const std::string& layout)
{
    engine::Node* loaded = add(loadNodeEX(layout));
    // Further layouts are added to the layer too, but m_root stays with the first. Their buttons
    // are reached through setButtonIn with the returned node.
    if (!m_root) {
        m_root = loaded;
    }
    return loaded;
}

engine::Text* LayoutLayer::setText(const std::string& name, const std::string& text)
{
    return setChildText(m_root, name, text);
}

engine::Text* LayoutLayer::setText(const std::string& name, const char* key, const char* japanese)
{
    return setText(name, localText(key, japanese));
}

engine::Text* LayoutLayer::setText(const std::string& name, std::function<std::string()> tells)
{
    return followText(m_root, name, std::move(tells));
}

void LayoutLayer::showIn(engine::Node* parent, std::string_view name, bool visible)
{
    if (engine::Node* node = parent ? parent->child(name) : nullptr) {
        node->setVisible(visible);
    }
}

engine::Button* LayoutLayer::setButton(std::string_view name, std::function<void(engine::Widget*)> tapped)
{
    return setButtonIn(m_root, name, std::move(tapped));
}

engine::Button* LayoutLayer::setButtonIn(engine::Node* parent, std::string_view name,
                                         std::function<void(engine::Widget*)> tapped)
{
    auto* button = parent ? parent->find<engine::Button>(name) : nullptr;
    // A missing button drops the handler and gives null, so callers must check the result before
    // using it.
    if (button) {
        wire(*button, std::move(tapped));
    }
    return button;
}

void LayoutLayer::wire(engine::Button& button, std::function<void(engine::Widget*)> tapped)
{
    // The engine passes the sender by reference and the handlers take a pointer, so this wrapper
    // never hands them null.
    button.onClick([tapped = std::move(tapped)](engine::Widget& sender) { tapped(&sender); });
    button.onTouch(ButtonAnm::normal_anm);
}
