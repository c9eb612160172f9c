/*
 * Puts a repeating picture behind a layout in place of its placeholder sprite and moves it a
 * little with each update. The offset is shared, so the background of a new screen goes on where
 * the last one stopped.
 */
#include "start/loading_background.h"

#include "engine/director.h"
#include "engine/sprite.h"

namespace {

constexpr const char* kName = "scrollBG";
constexpr float kTile = 256;
constexpr engine::Vec2 kStep{1.3f, 1.0f};

engine::Vec2 offset;

} // namespace

void gameLoading::initScrollBG(engine::Node* node, const std::string& name)
{
    engine::Node* placeholder = node->child(name);
    if (!placeholder) {
        return;
    }
    placeholder->setVisible(false);

    engine::Size visible = engine::director().visibleSize();
    auto background = engine::make<engine::Sprite>("res/loading_bg.png");
    if (engine::Texture* tile = background->texture()) {
        tile->setSmooth(true);
        tile->setRepeat(true);
    }
    // One tile larger than the screen each way, so a shift of less than 256 uncovers no edge.
    background->setRect({0, 0, visible.width + kTile, visible.height + kTile});
    background->setPosition(visible.width / 2, visible.height / 2);
    node->add(background, placeholder->z() - 1, kName);
}

void gameLoading::updateScrollBG(engine::Node* node)
{
    engine::Node* background = node->child(kName);
    if (!background) {
        return;
    }
    offset = offset + kStep;
    // Subtracting a tile keeps the remainder: 256.1 goes on at 0.1, without a jump.
    offset.x -= offset.x >= kTile ? kTile : 0;
    offset.y -= offset.y >= kTile ? kTile : 0;
    engine::Size visible = engine::director().visibleSize();
    background->setPosition((visible.width + kTile) / 2 - offset.x, (visible.height + kTile) / 2 - offset.y);
}
