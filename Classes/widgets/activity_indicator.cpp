/*
 * Shows a loading animation once a wait has lasted a second, so that short ones pass unseen. On
 * the first update after playTime() the state goes from Armed to Waiting and the time is noted;
 * later updates compare the clock with it and call dispIndicator(). clearTime() ends the wait and
 * hides the player but keeps it for the next one.
 */
#include "widgets/activity_indicator.h"

#include "engine/animation.h"
#include "engine/director.h"
#include "engine/platform.h"

namespace {
constexpr std::uint32_t kPatienceMs = 1000;
}

engine::Ref<TSActivityIndicator> TSActivityIndicator::create(bool veil, int mode)
{
    auto indicator = engine::make<TSActivityIndicator>();
    indicator->init(veil, mode);
    return indicator;
}

void TSActivityIndicator::init(bool veil, int mode)
{
    m_mode = mode;
    if (veil) {
        const engine::Size visible = engine::director().visibleSize();
        auto layer = engine::make<engine::ColorLayer>(engine::Color{0, 0, 0, 0}, visible);
        layer->setPlacedByAnchor(true);
        layer->setAnchor(0.5f, 0.5f);
        layer->setPosition(visible.width / 2, visible.height / 2);
        add(layer);
    }
    ss::ResourceManager::getInstance()->addData("loading.ssbp");
    m_state = mode == 0 ? Armed : Immediate;
    scheduleUpdate();
}

void TSActivityIndicator::playTime()
{
    if (m_state == Idle) {
        m_state = Armed;
    }
}

void TSActivityIndicator::clearTime()
{
    m_state = Idle;
    if (m_alpha == 255) {
        showPlayer(0);
    }
}

void TSActivityIndicator::update(float)
{
    // The difference of 32-bit values survives a wrap: from 4294967000 to 704 it is 1000.
    const auto now = static_cast<std::uint32_t>(engine::nowMillis());
    if (m_state == Armed) {
        m_state = Waiting;
        // dispIndicator() works only from 0, and the field starts at 255.
        m_alpha = 0;
        m_startMs = now;
    } else if (m_state == Immediate || (m_state == Waiting && now - m_startMs >= kPatienceMs)) {
        // Unsigned: a clock that was set back counts as a long wait.
        dispIndicator();
    }
}

void TSActivityIndicator::dispIndicator(float)
{
    // The state stays Waiting while the player is visible, so update() gets here on each frame.
    if (m_alpha != 0) {
        return;
    }
    if (!m_player) {
        const engine::Size visible = engine::director().visibleSize();
        auto player = ss::Player::create();
        player->setData("loading");
        player->setPosition(visible.width * 0.5f, visible.height * 0.5f);
        player->play("loading/walk");
        m_player = add(player);
    }
    showPlayer(255);
}

void TSActivityIndicator::showPlayer(int alpha)
{
    m_alpha = alpha;
    if (m_player) {
        m_player->setOpacity(alpha);
        m_player->setAlpha(alpha);
    }
}

void TSActivityIndicator::close()
{
    m_state = Idle;
    m_alpha = 0;
    // The children own the player, so the pointer must not outlive their removal below.
    m_player = nullptr;
    unscheduleUpdate();
    removeAllChildren();
}
