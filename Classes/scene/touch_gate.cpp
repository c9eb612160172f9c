/*
 * Collects the reasons why a tap may not count as bits of one value, and raises a shield with a
 * spinner while replies are awaited. blocks reads the state anew from the scene and the session at
 * each call; isUncovered, isCalm and takesMenuTap each ask about a different mask of these bits.
 * setIndicator notes whose requests the shield waits for, and keepIndicator keeps or removes it by
 * that note.
 */
#include "scene/touch_gate.h"

#include "engine/director.h"
#include "engine/lifetime.h"
#include "engine/widget.h"
#include "net/connection.h"
#include "records/lessons.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "widgets/activity_indicator.h"

namespace {

constexpr const char* kIndicator = "indicator";

// A menu button heeds these; dialogs shield the menu themselves.
constexpr unsigned kMenuBlocks =
    BLOCK_REPLY | BLOCK_WINDOW | BLOCK_LIST | BLOCK_SHOW | BLOCK_START | BLOCK_LESSON | BLOCK_SWIPE;

} // namespace

void ignoreGesture(bool rest)
{
    _noTouch = rest;
}

bool isSwiping()
{
    return mynetdata->itemselectmove_select;
}

bool isCombining()
{
    return mynetdata->combine_timer > 0;
}

// ---- the town ----

unsigned gameScene::blocks() const
{
    const MyNetData& net = *mynetdata;
    const bool menuRests = net.menu_state == CONNECT_IDLE || net.menu_state == CONNECT_END;
    const bool lesson = !tutorialDone();
    unsigned found = 0;
    const auto add = [&found](Block block, bool there) { found |= there ? unsigned{block} : 0; };
    add(BLOCK_REPLY, game_cont->is_visible_indicator() || !menuRests);
    add(BLOCK_DIALOG, isDialogOpen());
    add(BLOCK_WINDOW, isChildLayer());
    add(BLOCK_LIST, main_Build_UI && main_Build_UI->visible());
    add(BLOCK_SHOW, isShowOn(*this) || isCombining());
    // The start is not counted during the tutorial, so BLOCK_START and BLOCK_LESSON are never set
    // together.
    add(BLOCK_START, !lesson && net.popup_check < START_MODE_MAX);
    add(BLOCK_LESSON, lesson);
    add(BLOCK_SWIPE, isSwiping());
    add(BLOCK_GESTURE, _noTouch);
    return found;
}

bool gameScene::isTownAt(int x, int y) const
{
    return !engine::touchTarget({float(x), float(y)});
}

bool gameScene::isUncovered() const
{
    return isFreeOf(BLOCK_REPLY | BLOCK_WINDOW | BLOCK_LIST);
}

bool gameScene::isCalm() const
{
    return isFreeOf(BLOCK_LESSON | BLOCK_START | BLOCK_DIALOG | BLOCK_SHOW);
}

bool gameScene::takesMenuTap(unsigned despite) const
{
    // The argument takes blocks out of the mask: takesMenuTap(BLOCK_LIST) disregards an open list
    // but still heeds the rest of kMenuBlocks.
    return isFreeOf(kMenuBlocks & ~despite);
}

// ---- the busy shield ----

// Whoever raises it awaits the answers to what he asks for, before or after this call, and so all that waits
// before that. It is his until they are there: nobody else takes it away.
void gameScene::setIndicator(int veil)
{
    awaited_handler = engine::HandlerScope::number();
    showIndicator(veil);
}

void gameScene::keepIndicator()
{
    // With awaited_handler at 7, a request of handler 5 or 7 at the front of the queue keeps the
    // shield, while one of handler 8 does not, unless busy_elsewhere is set.
    if (busy_elsewhere || (!picoobj.empty() && picoobj.front().handler <= awaited_handler)) {
        showIndicator(0);
    } else {
        removeIndicator();
    }
}

void gameScene::showIndicator(int veil)
{
    if (child(kIndicator)) {
        return;
    }
    const engine::Size screen = engine::director().visibleSize();
    auto shield = engine::make<engine::Panel>();
    shield->setSize(screen);
    shield->setAnchor(0.5f, 0.5f);
    shield->setPosition(screen.width / 2, screen.height / 2);
    busyShield = add(shield, Z_SHIELD);
    // The new shield must not take the taps meant for a dialog that is open already.
    yieldToDialogs();
    if (game_cont) {
        game_cont->indicator_visible = true;
    }
    add(TSActivityIndicator::create(veil != 0), Z_INDICATOR, kIndicator);
}

void gameScene::removeIndicator()
{
    removeChild(child(kIndicator));
    removeChild(busyShield.get());
    if (game_cont) {
        game_cont->indicator_visible = false;
    }
}

void gameScene::yieldToDialogs()
{
    // The dialogs are counted only at this moment, so a change in their number needs another call
    // while the shield is up.
    if (busyShield) {
        busyShield->setTouchable(gameDialog::openDialogs() == 0);
    }
}
