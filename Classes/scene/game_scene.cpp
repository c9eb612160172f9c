/*
 * Creates the town scene and keeps the one pointer by which other code finds it. The constructor
 * publishes the town before init() runs, and endLive() withdraws it. init() replaces the
 * connection, hooks up touches and keys, starts the loading screen and lays out the field; it
 * needs mynetdata to be set. Windows over the town are then added and removed through childLayer.
 */
#include "scene/game_scene.h"

#include "engine/director.h"
#include "engine/platform.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "records/award_records.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/loading_screen.h"
#include "scene/town_widgets.h"
#include "widgets/dialog_count.h"

namespace {

gameScene* town = nullptr;

// Texts may have come with a download, and they are only read when the language changes.
void readTexts()
{
    // The other language is loaded first, so that the second call sees a change and reads afresh:
    // with lang_type 2 it loads 0, then 2; with 0 it loads 1, then 0.
    gLocalizedString.initLocalizedString(mynetdata->lang_type == 0 ? 1 : 0);
    gLocalizedString.initLocalizedString(mynetdata->lang_type);
}

} // namespace

gameScene::gameScene() : widgets(std::make_unique<TownWidgets>())
{
    town = this;
}

gameScene::~gameScene()
{
    endLive();
}

void gameScene::endLive()
{
    // A newer town may have been made before this one dies; its pointer has to stay.
    if (town == this) {
        town = nullptr;
    }
}

gameScene* gameScene::sharedGameScene()
{
    return town;
}

engine::Ref<engine::Scene> gameScene::createScene()
{
    return engine::Scene::with(create());
}

engine::Ref<gameScene> gameScene::create()
{
    auto scene = engine::make<gameScene>();
    scene->init();
    return scene;
}

void gameScene::init()
{
    engine::seedRandom(engine::now());
    delete game_cont;
    game_cont = new connection(1);

    listen(engine::AllTouchesListener{
        .began = [this](const engine::Touches& touches) { onTouchesBegan(touches); },
        .moved = [this](const engine::Touches& touches) { onTouchesMoved(touches); },
        .ended = [this](const engine::Touches& touches) { onTouchesEnded(touches); },
        .cancelled = [this](const engine::Touches& touches) { onTouchesCancelled(touches); },
    });
    listenKeys([this](int key) { onKeyReleased(key); });
    trackedVectors = {};
    trackedPreVectors = {};

    startLoading(LOADING_OWN);

    const engine::Size screen = engine::director().visibleSize();
    fieldLayer =
        add(engine::make<engine::ColorLayer>(engine::kWhite, engine::Size{kFieldSize, kFieldSize}), 0, 0);
    fieldLayer->setPlacedByAnchor(true);
    fieldLayer->setAnchor(0.5f, 0.5f);
    // The middle of the 1576-wide field lies mid-screen: at a visible width of 1136 it reaches
    // from −220 to 1356.
    fieldLayer->setPosition(screen.width / 2, screen.height / 2);
    scheduleUpdate();

    popup_flg = false;
    mynetdata->master_wait_count = 0;
    DialogCount::forgetAll();
    mynetdata->help_talk_id = 999;

    readTexts();
    engine::settings().setInt("last_language", mynetdata->lang_type);
    engine::settings().flush();
}

void gameScene::openOver(const engine::Ref<engine::Node>& window, int z)
{
    if (window) {
        // childLayer is a weak reference, so the window lives by being a child of the town.
        childLayer = add(window, gameDialog::heightOver(*this, z));
    }
}

void gameScene::removeChildLayer()
{
    if (isChildLayer()) {
        childLayer->removeFromParent();
    }
}
