/*
 * Shows a loading layout with a guide figure and a tiled background that moves one step with each
 * call of drift. LoadingScreen holds its layout weakly, and its other methods act only while that
 * layout exists, so show comes first. initScrollBG adds the background under a fixed name, by
 * which updateScrollBG finds it again. The drift offset is shared by all screens and outlives each
 * of them.
 */
#include "widgets/loading_background.h"

#include "engine/sprite.h"
#include "engine/text.h"
#include "records/people_object.h"
#include "records/session.h"
#include "widgets/figures.h"
#include "widgets/layout_helpers.h"

namespace {

constexpr const char* kName = "scrollBG";
constexpr float kTile = 256;
constexpr engine::Vec2 kStep{1.3f, 1.0f};

// Both parts stay from 0 to below kTile. Nothing resets this when a screen closes, so the next one
// goes on from here at its first step.
engine::Vec2 offset;

constexpr engine::Color kPercentOutline{97, 0, 33, 255};
constexpr float kGuideScale = 0.5f;
constexpr engine::Vec2 kGuideOffset{0, -100};

void addGuide(engine::Node& screen)
{
    engine::Node* place = screen.child("navi");
    if (!place) {
        return;
    }
    // The layout's "navi" node only marks the place: it is hidden, and the guide is put 100 units
    // from it along y.
    place->setVisible(false);
    auto guide = makeCitizen(kGuide);
    guide->setScale(kGuideScale);
    guide->setPosition(place->position() + kGuideOffset);
    guide->play(mynetdata->chara_motion);
    screen.add(guide);
}

} // namespace

void LoadingScreen::show(engine::Node& parent, int z, int tag)
{
    // A second call replaces the screen instead of laying another over it.
    remove();
    engine::Node* layout = parent.add(loadNodeEX("GachaLoadingScene.csd"), z, tag);
    m_layout = layout;
    if (auto* percent = layout->find<engine::Text>("progress")) {
        percent->setOutline(kPercentOutline, 2);
    }
    gameLoading::initScrollBG(layout, "Panel_1");
    addGuide(*layout);
}

void LoadingScreen::showPercent(int percent)
{
    if (!m_layout) {
        return;
    }
    setChildText(m_layout.get(), "progress", std::to_string(percent) + "%");
    if (auto* bar = m_layout->find<engine::LoadingBar>("LoadingBar_")) {
        bar->setPercent(float(percent));
    }
}

void LoadingScreen::showMessage(const std::string& text)
{
    if (m_layout) {
        setChildText(m_layout.get(), "message", text);
    }
}

void LoadingScreen::setOpacity(int opacity)
{
    if (m_layout) {
        m_layout->setOpacity(opacity);
    }
}

void LoadingScreen::drift()
{
    if (m_layout) {
        gameLoading::updateScrollBG(m_layout.get());
    }
}

void LoadingScreen::remove()
{
    // The parent owns the layout. m_layout isn't cleared here, but being weak it holds nothing
    // once the layout is destroyed.
    if (m_layout) {
        m_layout->removeFromParent();
    }
}

void gameLoading::initScrollBG(engine::Node* node, const std::string& name)
{
    engine::Node* placeholder = node->child(name);
    if (!placeholder) {
        return;
    }
    placeholder->setVisible(false);

    auto background = engine::make<engine::Sprite>("res/loading_bg.png");
    if (engine::Texture* tile = background->texture()) {
        tile->setSmooth(true);
        // The rectangle set below is larger than the picture; repeating is what fills it with
        // tiles.
        tile->setRepeat(true);
    }
    const engine::Size size = node->size(); // which is fitted to the screen
    // Twice the node's size leaves half a node spare on each side. The drift moves the centre by
    // at most 128 either way, so nodes of at least 256 units stay covered.
    background->setRect({0, 0, 2 * size.width, 2 * size.height});
    background->setPosition(size.width / 2, size.height / 2);
    node->add(background, placeholder->z() - 1, kName);
}

void gameLoading::updateScrollBG(engine::Node* node)
{
    engine::Node* background = node->child(kName);
    if (!background) {
        return;
    }
    offset = offset + kStep;
    // Going back by a whole tile can't be seen, as the pattern repeats: 255 + 1.3 = 256.3 becomes
    // 0.3. One subtraction is enough because a step is far smaller than a tile.
    offset.x -= offset.x >= kTile ? kTile : 0;
    offset.y -= offset.y >= kTile ? kTile : 0;
    const engine::Size size = node->size();
    background->setPosition((size.width + kTile) / 2 - offset.x, (size.height + kTile) / 2 - offset.y);
}
