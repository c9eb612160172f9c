/*
 * Shows a web page as plain text in a scroll view. load() sends the request, and its answer goes
 * through show(), which sets the text, lays it out again and scrolls to the top. m_loadNumber ties
 * each answer to its request, so load() and stop() make earlier ones void just by raising it.
 */
#include "engine/web_view.h"

#include "engine/http.h"
#include "engine/pagetext.h"
#include "engine/scroll.h"
#include "engine/text.h"

namespace engine {
namespace {

constexpr float kBorder = 10;
constexpr float kFontSize = 15;
constexpr Color kInk{70, 60, 50, 255};

} // namespace

WebView::WebView()
{
    m_touchable = true;
    m_window = make<ScrollView>();
    m_window->setFill(kWhite);
    m_page = make<Text>("", kFontSize);
    m_page->setTextColor(kInk);
    m_page->setAnchor(0, 1);
    m_window->add(m_page);
    add(m_window);
    scheduleUpdate();
}

WebView::~WebView() = default;

void WebView::setSize(Size size)
{
    Widget::setSize(size);
    m_window->setSize(size);
    // The area comes first, since the wrapped height read below depends on it. At least 1, because
    // a width of 0 would turn wrapping off.
    m_page->setArea({std::max(size.width - 2 * kBorder, 1.0f), 0});
    m_window->setInnerSize({size.width, m_page->size().height + 2 * kBorder});
    // Reads the inner size back, as the scroll view may make it larger than asked. In a view 200
    // high, text 100 high asks for 120, gets 200 and hangs from y = 190.
    m_page->setPosition(kBorder, m_window->innerSize().height - kBorder);
}

void WebView::update(float)
{
    const bool covered = isCovered && isCovered(*this);
    m_window->setVisible(!covered);
    // Written at each update, so a setTouchable() from outside doesn't last.
    m_touchable = !covered;
}

void WebView::show(const std::string& html)
{
    m_page->setText(pageText(html));
    setSize(size());
    m_window->jumpToTop();
}

void WebView::load(const std::string& address)
{
    m_address = address;
    const int number = ++m_loadNumber;
    // An empty address clears the page without a callback; the raised number already voids a
    // pending answer.
    if (address.empty()) {
        show({});
        return;
    }
    HttpRequest request;
    request.url = address;
    request.headers = {"Accept: text/html"};
    http().send(std::move(request), [view = Weak<WebView>(this), number](const HttpResponse& response) {
        // Holds the view through the callback, which may drop the last other reference. An answer
        // for a view outside a scene is ignored; a failed one leaves the old page standing.
        const Ref<WebView> keep(view.get());
        if (!keep || keep->m_loadNumber != number || !keep->scene()) {
            return;
        }
        if (response.success) {
            keep->show(response.body);
        }
        if (const auto callback = response.success ? keep->onLoaded : keep->onFailed) {
            callback(*keep, keep->m_address);
        }
    });
}

void WebView::stop()
{
    ++m_loadNumber;
}

} // namespace engine
