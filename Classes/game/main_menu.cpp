/*
 * Answers the town's buttons, the back key and the screen capture. For the two panels a tap only
 * notes which is open and starts a slide; button_move, called from the town's frame, carries it
 * out. The list and design buttons change the scene mode through beginEdit and endEdit, guarded by
 * the tutorial, locks, waiting replies and dialogs. In the editing modes the back key takes the
 * same way as the OK button.
 */
#include "editor/edit.h"
#include "engine/director.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/award_records.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/notice.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int kSlideFrames = 5; // of a panel
constexpr float kSlideUp = 20, kSlideAside = 22;

// Taps on both panel buttons are refused while either panel moves. The direction is read from
// menuOpen and socialOpen in each frame, so a change after three of five frames would leave only
// two for the way back, and the buttons would stop out of place.
bool sliding()
{
    return mydata->menu_slide || mydata->social_slide || mydata->menu_slide_frames != 0 ||
           mydata->social_slide_frames != 0;
}

// A waiting reply always bars the change, an open dialog only while popup_flg is set.
bool listMayChange(const gameScene& town)
{
    return town.isFreeOf(BLOCK_REPLY | (popup_flg ? unsigned{BLOCK_DIALOG} : 0));
}

// One frame of a panel's slide; true while it goes on.
bool slide(bool& active, int& frames)
{
    if (!active) {
        return false;
    }
    // The fifth frame clears flag and counter but still returns true, so a slide makes exactly
    // five moves.
    if (++frames >= kSlideFrames) {
        frames = 0;
        active = false;
    }
    return true;
}

// Opens the list of that mode from any other list or from design mode, or closes it.
void switchList(gameScene& town, SceneMode mode)
{
    // A list opens only from these modes; elsewhere the tap does nothing and makes no sound. The
    // stock list skips listMayChange, so a waiting reply does not hold it back.
    constexpr SceneMode kModes[] = {SCENE_DESIGN, SCENE_BUILD_LIST, SCENE_STORAGE_LIST, SCENE_STOCK_LIST};
    if (mydata->scene_mode == mode) { // leads back to the design tools
        endEdit(town, SCENE_DESIGN);
    } else if (std::find(std::begin(kModes), std::end(kModes), mydata->scene_mode) != std::end(kModes) &&
               (mode == SCENE_STOCK_LIST || listMayChange(town))) {
        endEdit(town, mode);
    } else {
        return;
    }
    playSound(SE_DECIDE);
}

} // namespace

void gameScene::button_menu_Action(engine::Widget*)
{
    if (sliding()) {
        return;
    }
    if (menuOpen) {
        // During the tutorial the menu can be opened, but closed only while the lesson waits for
        // the town's data.
        if (!tutorialDone() && lesson().waits != FOR_TOWN_DATA) {
            return;
        }
        menuOpen = false;
    } else {
        menuOpen = true;
        // Only one panel stays open. The other closes in the same frames, as each has its own flag
        // and counter.
        if (socialOpen) {
            socialOpen = false;
            mydata->social_slide = true;
        }
    }
    mydata->menu_slide = true;
    if (mydata->townStands()) {
        playSound(SE_POP);
    }
}

void gameScene::button_social_Action(engine::Widget*)
{
    if (!tutorialDone() || sliding()) {
        return;
    }
    socialOpen = !socialOpen;
    if (socialOpen && menuOpen) {
        menuOpen = false;
        mydata->menu_slide = true;
    }
    mydata->social_slide = true;
    playSound(SE_POP);
}

// Opening and closing use the same distances with opposite signs over the same number of frames,
// so one undoes the other. Since runTown makes the call, nothing slides until the town stands.
void gameScene::button_move()
{
    if (slide(mydata->menu_slide, mydata->menu_slide_frames)) {
        const float way = menuOpen ? 1.0f : -1.0f;
        moveButtons(widgets->Button_Menu, way * kSlideUp, -way * kSlideAside);
    }
    if (slide(mydata->social_slide, mydata->social_slide_frames)) {
        const float way = socialOpen ? 1.0f : -1.0f;
        moveButtons(widgets->Button_Social, way * kSlideUp, way * kSlideAside);
    }
    showPanelMarks(*this);
}

// ---- list window ----

void gameScene::button_change_build_Action(engine::Widget*)
{
    if (tutorialDone() && !mydata->list_lock) {
        // The mark goes even if switchList then refuses the change.
        showMark(widgets->Button_Build, false);
        switchList(*this, SCENE_BUILD_LIST);
    }
}

void gameScene::button_change_strage_Action(engine::Widget*)
{
    if (tutorialDone() && !mydata->list_lock) {
        switchList(*this, SCENE_STORAGE_LIST);
    }
}

void gameScene::button_change_temp_Action(engine::Widget*)
{
    // list_lock is not asked here, unlike for the building and storage lists.
    if (tutorialDone()) {
        switchList(*this, SCENE_STOCK_LIST);
    }
}

void gameScene::button_temp_mode_Action(engine::Widget*)
{
    if (!tutorialDone()) {
        return;
    }
    // Works as a toggle: from design or a list into parking, and from parking out again. Other
    // modes ignore the button.
    switch (mydata->scene_mode) {
    case SCENE_DESIGN:
    case SCENE_BUILD_LIST:
    case SCENE_STORAGE_LIST:
    case SCENE_STOCK_LIST:
        beginEdit(SCENE_PARKING);
        break;
    case SCENE_PARKING:
        endEdit(*this);
        break;
    default:
        break;
    }
}

// A small building or storage list leads back to the design tools; everything else goes to
// build_save. Both ways release list_lock, which had barred the building and storage buttons.
// onKeyReleased calls this too, so the tutorial's limit on leaving also holds for the back key.
void gameScene::button_ok_Action(engine::Widget*)
{
    if (!lesson().allows(MAY_LEAVE)) {
        return;
    }
    const SceneMode mode = mydata->scene_mode;
    if (!mydata->list_big && (mode == SCENE_BUILD_LIST || mode == SCENE_STORAGE_LIST)) {
        endEdit(*this, SCENE_DESIGN);
    } else {
        // Raises a tab of 0 to 1 and leaves higher ones as they are.
        mydata->list_tab = std::max(mydata->list_tab, 1);
        build_save(false);
    }
    mydata->list_lock = false;
    playSound(SE_CANCEL);
}

void gameScene::button_switch_Action(engine::Widget*)
{
    if (!tutorialDone() || !listMayChange(*this)) {
        return;
    }
    // The setting changes even without a button to show it. When on, the pictures are switch02.png
    // and switch02_on.png; when off, the same names with 01.
    mynetdata->design_switch_on = !mynetdata->design_switch_on;
    if (widgets->Button_Switch) {
        const std::string picture =
            std::string("res/mainmenu/switch0") + (mynetdata->design_switch_on ? "2" : "1");
        widgets->Button_Switch->setPictures(picture + ".png", picture + "_on.png");
    }
    playSound(SE_DECIDE);
}

// ---- other buttons and keys ----

void gameScene::button_grid_Action(engine::Widget*)
{
    if (!tutorialDone()) {
        return;
    }
    playSound(SE_DECIDE);
    mydata->grid_visible = !mydata->grid_visible;
    mydata->view_mode = SCENE_NONE;
    overlay_synced = false;
    setAllFieldGrid(false, false, 0);
}

// Bright: the number, dim: the time to the next point. A friend's town shows neither.
void gameScene::button_stamina_Action(engine::Widget*)
{
    if (isVisit() || !takesMenuTap() || !widgets->Button_stamina) {
        return;
    }
    // The button's brightness is itself the state. Both texts are set from this one value, so they
    // cannot be shown together.
    const bool number = !widgets->Button_stamina->bright();
    widgets->Button_stamina->setBright(number);
    showNodes({widgets->Text_Stamina}, number);
    showNodes({widgets->Text_Stamina_time}, !number);
}

// The latch is set only where the key had an effect, and the next gameScene::update clears it. A
// second release before that frame is ignored, so it cannot raise a second quit dialog or leave
// two modes at once.
void gameScene::onKeyReleased(int key)
{
    if (key != engine::kKeyBack || !mydata->townIsAwake() || mydata->back_key_latch ||
        !isFreeOf(BLOCK_REPLY | BLOCK_DIALOG | BLOCK_WINDOW | BLOCK_SHOW)) {
        return;
    }
    switch (mydata->scene_mode) {
    case SCENE_PLAY:
        showNotice(this, Z_NOTICE,
                   {.kind = DIALOG_QUIT,
                    .title = localText("ls00091", "確認"),
                    .message = localText("ls01071", "ゲームを終了します。")});
        mydata->back_key_latch = true;
        break;
    case SCENE_DESIGN:
    case SCENE_BUILD_LIST:
    case SCENE_BUILD_PLACE:
    case SCENE_STORAGE_LIST:
    case SCENE_STORAGE_PLACE:
    case SCENE_STORAGE_ROAD:
    case SCENE_PRESENTS:
    case SCENE_STOCK_PLACE:
        // Behind the shield the key does nothing, and the latch stays open for the next release.
        if (!busyShield) {
            button_ok_Action();
            mydata->back_key_latch = true;
        }
        break;
    default: // left by buttons of their own
        break;
    }
}

void gameScene::capture()
{
    // The callback keeps no pointer to this scene but asks for the current one, because the town
    // may be gone when the picture is ready. In that case nothing more is done with it.
    engine::director().capture("CaptureScreenTest.png", [](bool ok, const std::string& path) {
        if (gameScene* scene = sharedGameScene()) {
            scene->afterCaptured(ok, path);
        }
    });
}

void gameScene::afterCaptured(bool ok, const std::string& path)
{
    if (ok) {
        // Each capture has the same file name, so a texture kept under that path could still show
        // the previous picture.
        engine::textures().drop(path);
        CaptureBridge::saveScreenCapture(path.c_str(), mynetdata->lang_type);
    }
}
