#pragma once

#include "engine/widget.h"

#include <functional>
#include <string>

namespace engine {

class ScrollView;
class Text;

// Shows a page above everything drawn. Off the phone: its title and its text.
class WebView : public Widget
{
public:
    WebView();
    ~WebView() override;
    void load(const std::string& address); // may be empty
    void stop();
    const std::string& address() const { return m_address; }
    // A page lies above everything else, so it makes way while this says that something covers it.
    static inline std::function<bool(const WebView&)> isCovered;
    // Between frames, perhaps late; never after the view was removed.
    std::function<void(WebView&, const std::string&address)> onLoaded, onFailed;

    void setSize(Size size) override;
    void update(float) override;

protected:
    bool drawnLast() const override { return true; }

private:
    void show(const std::string& html);
    std::string m_address;
    Ref<ScrollView> m_window;
    Ref<Text> m_page;
    int m_loadNumber = 0; // tells the answer to the latest load from older ones
};

} // namespace engine
