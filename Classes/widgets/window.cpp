/*
 * Gives windows their common conduct: closing by button or back key, waiting for replies, and
 * fading. After a request awaitReply() switches on update(), which watches the shared menu_state
 * until the request has ended and then sets it back to idle. Once fadeOut() has begun, whyDeaf()
 * gives a reason for good.
 */
#include "widgets/window.h"

#include "engine/actions.h"
#include "net/connection.h"
#include "records/scene_data.h"
#include "records/session.h"

namespace {

constexpr float kFadeSeconds = 0.3f;

} // namespace

gameWindow::gameWindow() : m_connection(std::make_unique<connection>(0, this)) {}

// Defined here because the unique_ptr needs the complete type connection, which the header only
// declares.
gameWindow::~gameWindow() = default;

// Fading away, or until its own request is answered.
const char* gameWindow::whyDeaf() const
{
    return m_fadingOut                            ? "its window goes"
           : m_connection->is_visible_indicator() ? "a reply is awaited"
                                                  : nullptr;
}

void gameWindow::setCloseButton(std::string_view name, std::function<void(engine::Widget*)> closes)
{
    setButton(name, closes);
    // The back key has no widget to pass, so the handler has to cope with null.
    listenBackKey([closes = std::move(closes)] { closes(nullptr); });
}

void gameWindow::listenBackKey(std::function<void()> closes)
{
    listenKeys([this, closes = std::move(closes)](int key) {
        if (takeBackKey(key)) {
            closes();
        }
    });
}

bool gameWindow::takeBackKey(int key)
{
    // Shares its latch with the free function of the same name but doesn't ask for play mode.
    // Inside the class this one is found first.
    return key == engine::kKeyBack && !std::exchange(mydata->back_key_latch, true);
}

bool gameWindow::requestWaiting()
{
    return connection::get_picomenuobjSize() > 0;
}

void gameWindow::awaitReply()
{
    scheduleUpdate();
}

// Who is visited now is noted by friend_visit, for a visit that fails.
bool gameWindow::visitTown(const StFriendData& owner, VisitFrom from)
{
    if (owner.disp_user_id.empty()) {
        return false;
    }
    m_connection->friend_visit(owner.disp_user_id);
    mynetdata->visit_friend = owner;
    mynetdata->visit_from = from;
    awaitReply();
    return true;
}

void gameWindow::update(float)
{
    // A failed request ends the waiting just as an answered one does.
    if (mynetdata->menu_state == CONNECT_END || mynetdata->menu_state == CONNECT_ERROR) {
        mynetdata->menu_state = CONNECT_IDLE;
        unscheduleUpdate();
    }
}

void gameWindow::fadeIn()
{
    if (m_root) {
        m_root->setOpacity(0);
        m_root->run(engine::fadeIn(kFadeSeconds));
    }
}

void gameWindow::fadeOut(std::function<void()> then)
{
    // The callback of a second call is dropped without being run.
    if (std::exchange(m_fadingOut, true)) {
        return;
    }
    if (m_root) {
        m_root->stopActions();
        m_root->run(engine::sequence({engine::fadeOut(kFadeSeconds), engine::call(std::move(then))}));
    } else {
        // The callback may remove this window, as gamePopup::end() does, so no member may be used
        // after it.
        then();
    }
}
