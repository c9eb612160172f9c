/*
 * Builds, stacks and closes the modal dialogs; what differs between kinds comes from the row that
 * dialogType() returns. showOn() leads to setDialog(), which clears the layer, counts it as open,
 * loads the layout, runs the kind's builder and lets finish() add the common parts. A tap asks the
 * dialog's hook first, then runs the row's function and closes the dialog, in an order that
 * differs between OK and cancel. s_open lists the open dialogs with the front one last, and the
 * town is told when it grows or shrinks.
 */
#include "scene/game_dialog.h"

#include "engine/actions.h"
#include "engine/director.h"
#include "engine/lifetime.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/dialog_type.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"
#include "widgets/window.h"

#include <algorithm>

namespace {

constexpr float kAppearFrom = 0.9f;
constexpr float kAppearPause = 0.05f;
constexpr float kAppearSeconds = 0.25f;
constexpr int kShieldZ = -1;
constexpr float kBackdropScale = 2.0f;    // covers the screen also while the dialog is smaller
constexpr const char* kClosed = "closed"; // timer

// Layouts spell these differently: load() wires the first name it finds, in this order, and leaves
// the rest alone.
constexpr std::string_view kOkNames[] = {"Button_dialog_ok", "Button_ok", "Button_Login"};
constexpr std::string_view kCancelNames[] = {"Button_dialog_cancel", "Button_Cancel", "Button_cancel"};

void tellTown()
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->yieldToDialogs();
    }
}

} // namespace

engine::Ref<gameDialog> gameDialog::create(DialogKind kind, const std::string& title,
                                           const std::string& message, const std::string& extra)
{
    return engine::make<gameDialog>(kind, title, message, extra);
}

// Carries over the object, site, level and production slot alone; count, price, colour and hooks
// start afresh in the new dialog.
engine::Ref<gameDialog> gameDialog::follow(DialogKind kind, const std::string& title,
                                           const std::string& message) const
{
    auto next = create(kind, title, message);
    next->m_buildObjectID = m_buildObjectID;
    next->m_siteUnlockId = m_siteUnlockId;
    next->m_upgrade = m_upgrade;
    next->m_production = m_production;
    return next;
}

gameDialog::gameDialog(DialogKind kind, const std::string& title, const std::string& message,
                       const std::string& extra)
    : m_type(kind), m_title(title), m_message(message), m_extra(extra),
      m_handler(engine::HandlerScope::number())
{
    listenKeys([this](int key) { onKeyReleased(key); });
}

// Also when the dialog goes with the window under it.
gameDialog::~gameDialog()
{
    // s_open holds plain pointers, so a dialog destroyed without close() has to leave the list
    // here, or inFront() would return a dead one.
    giveCountBack();
}

void gameDialog::set_raidpanelopen(int board, int panel, int crystals)
{
    m_boardID = board;
    m_panelIndex = panel;
    if (mynetdata) {
        mynetdata->raid_panel_cost = crystals;
    }
}

// --- building --------------------------------------------------------------------------------------

void gameDialog::setDialog()
{
    const DialogType& type = dialogType(m_type);
    if (type.kind != m_type) {
        Log::e("dialog %d has no row in kinds.cpp", m_type);
    }
    // close() may have left this timer running; it would take a rebuilt dialog off the screen if
    // it found it empty.
    stopTimer(kClosed);
    removeAllChildren();
    forgetParts();
    countOpen();
    m_scene = gameScene::sharedGameScene();
    if (type.layout) {
        load(type.layout);
    }
    if (type.build) {
        type.build(*this);
    }
    finish(type);
}

engine::Node* gameDialog::inSight(engine::Node* parent)
{
    gameScene* town = gameScene::sharedGameScene();
    return town && parent == town && town->screenOver ? town->screenOver.get() : parent;
}

void gameDialog::showOn(engine::Node* parent, int z)
{
    parent = inSight(parent);
    if (parent) {
        setDialog();
        parent->add(engine::Ref<gameDialog>(this), heightOver(*parent, z));
    }
}

// With z 50 and open windows at 40 and 70 the result is 70; with none above 50 it stays 50.
int gameDialog::heightOver(const engine::Node& parent, int z)
{
    for (const auto& child : parent.children()) {
        const bool window =
            dynamic_cast<const gameDialog*>(child.get()) || dynamic_cast<const gameWindow*>(child.get());
        if (window && !child->children().empty()) { // closed ones are empty
            z = std::max(z, child->z());
        }
    }
    return z;
}

void gameDialog::load(const std::string& layout)
{
    const engine::Size screen = engine::director().visibleSize();
    auto shield = engine::make<engine::Panel>(); // keeps taps from what lies behind, also while it grows
    shield->setTouchable(true);
    shield->setAnchor(0.5f, 0.5f);
    shield->setPosition(screen.width / 2, screen.height / 2);
    // finish() starts at scale 0.9, where the shield still measures 2.0 × 0.9 = 1.8 screens each
    // way.
    shield->setSize({screen.width * kBackdropScale, screen.height * kBackdropScale});
    add(shield, kShieldZ);
    LayoutLayer::load(layout);
    auto wire = [this](auto& names, void (gameDialog::*handler)(engine::Widget*)) {
        for (std::string_view name : names) {
            if (m_root->child(name)) {
                setButton(name, handler);
                return;
            }
        }
    };
    wire(kOkNames, &gameDialog::button_dialog_ok_Action);
    wire(kCancelNames, &gameDialog::button_dialog_cancel_Action);
}

// What all kinds have in common comes last: title, close button, sound, backdrop, entrance.
void gameDialog::finish(const DialogType& type)
{
    setText("Title_text", m_title);
    if (type.leave) {
        setButton("Button_dialog_close", &gameDialog::button_dialog_close_Action);
    } else {
        show("Button_dialog_close", false);
    }
    playSound(type.sound);
    setScale(kAppearFrom);
    run(engine::sequence(
        {engine::delay(kAppearPause), engine::easeBounceOut(engine::scaleTo(kAppearSeconds, 1.0f))}));
}

// --- closing ---------------------------------------------------------------------------------------

// What follows may lie on the closed dialog, which is gone with it.
void gameDialog::close()
{
    removeAllChildren();
    forgetParts();
    stopListening();
    giveCountBack();
    // Removing the layer now would take along a follow-up added to it, so the timer waits until it
    // has no children.
    every(0, kClosed, [this](float) {
        if (children().empty()) {
            removeFromParent();
        }
    });
}

void gameDialog::closeAll(const std::function<bool(const gameDialog&)>& which)
{
    // A copy, because close() erases from s_open while this loop runs.
    const std::vector<gameDialog*> open = s_open;
    for (gameDialog* dialog : open) {
        if (which(*dialog)) {
            dialog->close();
        }
    }
}

void gameDialog::destroy()
{
    giveCountBack();
    stopListening();
    // Comes last because the parent may hold the last reference; whatever sits on this dialog goes
    // too, unlike with close().
    removeFromParent();
}

void gameDialog::forgetParts()
{
    m_root = nullptr;
    m_listView = nullptr;
    m_scrollBar = nullptr;
    m_checkImage = nullptr;
    m_okButton = m_buttonLeft = m_buttonRight = nullptr;
    m_editBox1 = m_editBox2 = nullptr;
}

void gameDialog::countOpen()
{
    if (m_counted.open()) {
        s_open.push_back(this);
        tellTown();
    }
}

void gameDialog::giveCountBack()
{
    if (m_counted.close()) {
        std::erase(s_open, this);
        tellTown();
    }
}

bool gameDialog::covers(const engine::Node& page)
{
    // Climbs from the page towards the root. Meeting the front dialog, or having none open, leaves
    // around set and gives false; running past the root gives true.
    const engine::Node* around = &page;
    while (around && !s_open.empty() && around != s_open.back()) {
        around = around->parent();
    }
    return !around;
}

// --- taps and the back key -------------------------------------------------------------------------

void gameDialog::button_dialog_ok_Action(engine::Widget* sender)
{
    // Runs a copy, which stays intact if the hook replaces m_okCallback or destroys the dialog.
    if (Hook hook = m_okCallback; hook && hook(sender)) {
        return;
    }
    const DialogType& type = dialogType(m_type);
    // Read before close(), which sets m_okButton to null; a dialog without that button counts as
    // bright.
    m_okBright = !m_okButton || m_okButton->bright();
    // Closes before type.ok runs, so that function finds the values but no widgets, unless
    // okKeepsOpen is set.
    if (!type.okKeepsOpen) {
        close();
    }
    if (m_menuQueueError == 1 && mynetdata) {
        connection::freeQueues();
    }
    int sound = type.ok ? type.ok(*this) : SE_DECIDE;
    // Returns ahead of the reset below, so CONNECT_ERROR remains set while a follow-up is in
    // charge.
    if (sound == kNoSound) {
        return;
    }
    if (mynetdata && mynetdata->game_state == CONNECT_ERROR) {
        mynetdata->game_state = CONNECT_IDLE;
    }
    playSound(sound);
}

bool gameDialog::takesCancel() const
{
    const DialogType& type = dialogType(m_type);
    return type.giveUp || type.cancelAnytime || lesson().allows(MAY_CANCEL);
}

void gameDialog::button_dialog_cancel_Action(engine::Widget* sender)
{
    if (Hook hook = m_cancelCallback; hook && hook(sender)) {
        return;
    }
    const DialogType& type = dialogType(m_type);
    if (type.giveUp) {
        type.giveUp(*this);
        return;
    }
    if (!takesCancel()) {
        return;
    }
    // Runs while the layout still stands, so the kind can read its widgets; the dialog closes
    // afterwards.
    int sound = type.cancel ? type.cancel(*this) : SE_CANCEL;
    close();
    playSound(sound);
}

void gameDialog::button_dialog_close_Action(engine::Widget*)
{
    if (!lesson().allows(MAY_CLOSE)) {
        return;
    }
    if (auto leave = dialogType(m_type).leave) {
        leave(*this);
    }
    close();
    playSound(SE_CANCEL);
}

// One press closes one thing: who takes it sets the latch.
void gameDialog::onKeyReleased(int key)
{
    // A closed dialog has no m_root, and a kind without leave ignores the key; both leave the
    // latch for others.
    if (key != engine::kKeyBack || !m_root || !dialogType(m_type).leave || mydata->back_key_latch ||
        !mynetdata || !isDialogOpen()) {
        return;
    }
    // The latch below is set even when the lesson refuses to close, so the press is used up either
    // way.
    button_dialog_close_Action();
    mydata->back_key_latch = true;
}
