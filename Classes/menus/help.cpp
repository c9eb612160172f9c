// The options' pages of help and tips.
#include "engine/platform.h"
#include "menus/options.h"
#include "phone/game_sound.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/figures.h"
#include "widgets/layout_helpers.h"

#include <cmath>

namespace {

constexpr int kEntryZ = 100;
constexpr float kEntryGap = 5, kListMargin = 15, kListTop = 10;
constexpr int kTitleFont = 20, kBodyFont = 20;
constexpr float kDragDistance = 10; // from here on it was no tap
constexpr engine::Color kBrown{114, 90, 64, 255};

constexpr const char* kGuideName = "tenma";
constexpr const char* kGuideMotions[] = {"motion_dl/speak", "motion_dl/sleep", "motion_dl/surprised"};
constexpr float kGuideScale = 0.3f, kGuideDrop = 60;

struct Entry
{
    engine::Ref<engine::Button> button;
    // Belongs to the button as its child, so it is valid only as long as the button is.
    engine::Sprite* icon;
};

// A bar with an icon and a title, anchored at its top.
Entry makeEntry(const std::string& title, std::function<void()> tapped)
{
    auto button = engine::make<engine::Button>("res/option/help_bg.png", "res/option/help_bg.png");
    button->setAnchor(0.5f, 1);
    // Touches pass on to the view behind, so a drag that starts on an entry can still scroll it.
    // Such a drag may also end as a click, which the distance test below sorts out.
    button->setSwallowsTouches(false);
    button->onClick([tapped = std::move(tapped)](engine::Widget& sender) {
        const engine::Vec2 moved = sender.releasePoint() - sender.touchDownPoint();
        // A move of (3, 4) is 5 long and counts as a tap; (6, 8) is exactly 10 and doesn't.
        if (std::hypot(moved.x, moved.y) < kDragDistance) {
            tapped();
        }
    });
    const engine::Size size = button->size();
    auto* icon = button->add(engine::make<engine::Sprite>("res/option/help_icon01.png"));
    const float width = icon->size().width;
    icon->setPosition(width, size.height * 0.5f);
    auto* label = button->add(createLabel(title, kTitleFont, std::string(engine::kGameFont)));
    label->setTextColor(kBrown);
    // One icon's width is left free on either side of the icon's centre, and the title gets the
    // rest: in a bar 600 wide with an icon of 30, it starts at 60 and has 540.
    label->setArea({size.width - width * 2, size.height});
    label->setAlign(engine::Align::Left, engine::VAlign::Center);
    label->setAnchor(0, 0.5f);
    label->setPosition(width * 2, size.height * 0.5f);
    return {button, icon};
}

// Below each other from the top of the view, which becomes long enough for them.
void stack(engine::ScrollView& view, const std::vector<engine::Node*>& nodes, float x, float gap)
{
    float total = kListMargin;
    for (const engine::Node* node : nodes) {
        total += node->size().height + gap;
    }
    view.setInnerSize({view.size().width, total});
    // Read back from the view instead of using total, so the first node sits at the top whatever
    // height the view has settled on.
    float y = view.innerSize().height - kListTop;
    for (engine::Node* node : nodes) {
        node->setPosition(x, y);
        y -= node->size().height + gap;
    }
}

} // namespace

// Help and tips share option_list, and the entries on screen refer to it by index. The page's list
// has to be rebuilt after each call.
void gameOption::readEntries(const char* table, const char* id, const char* title, const char* text)
{
    option_list.clear();
    for (const picojson::value& row : masterRows(table)) {
        option_list.push_back({columnInt(row, id), columnLocalText(row, title), columnLocalText(row, text)});
    }
}

// --- help: a tap on an entry opens and closes its text ---------------------------------------------

void gameOption::button_help_Action(engine::Widget*)
{
    // On a second tap while the page is already open, only the sound is played, and opened entries
    // stay open.
    if (m_page != Help) {
        showPage(Help);
        readEntries("master_manual", "manual_id", "manual_title", "manual_body");
        setHelpList();
    }
    playSound(SE_DECIDE);
}

// Rebuilds the whole list, since an opened text moves everything below it. A negative tapped
// stands for a fresh page and starts at the top; otherwise it is the entry that was just opened or
// closed.
void gameOption::setHelpList(int tapped)
{
    if (!m_helpView) {
        return;
    }
    const float middle = m_helpView->size().width * 0.5f;
    // Height and position are taken before the rebuild changes them; the scroll position below is
    // worked out from both.
    const float oldHeight = m_helpView->innerSize().height;
    const float oldY = m_helpView->innerPosition().y;
    m_helpView->removeAllChildren();

    std::vector<engine::Node*> entries;
    for (std::size_t i = 0; i < option_list.size(); ++i) {
        const OPTION_LIST& entry = option_list[i];
        auto [header, arrow] = makeEntry(entry.title, [this, i] {
            option_list[i].open = !option_list[i].open;
            playSound(SE_POP);
            setHelpList(int(i));
        });
        auto box = engine::make<engine::Node>();
        // A closed entry is its header plus a gap of 5; an open one adds the text and another gap.
        // With a header of 50 and a text of 100 the box is 160 high, and the text starts at 110,
        // right below the header.
        float height = header->size().height + kEntryGap;
        if (entry.open) {
            arrow->setRotation(90);
            auto* body = box->add(createLabel(entry.text, kBodyFont));
            body->setTextColor(kBrown);
            body->setArea({header->size().width, 0});
            body->setAnchor(0.5f, 1);
            // The text's height is read after its width was fixed, because the wrapping decides
            // it.
            height += body->size().height + kEntryGap;
            body->setPosition(middle, height - header->size().height);
        }
        box->setSize({header->size().width, height});
        box->setAnchor(0, 1);
        header->setPosition(middle, height);
        box->add(header, kEntryZ, int(i));
        entries.push_back(m_helpView->add(box, kEntryZ, int(i)));
    }
    stack(*m_helpView, entries, 0, 0);
    if (tapped < 0) {
        m_helpView->jumpToTop();
    } else { // what was seen stays in its place, unless the text would open below the edge
        // The content is placed by its lower edge, so growth is subtracted to keep the top still:
        // at -200, an entry that opens by 100 gives -300.
        const float y = oldY - (m_helpView->innerSize().height - oldHeight);
        const engine::Node* entry = entries[std::size_t(tapped)];
        // The entry's lower edge in the view is its y less its height, plus y. If that is -40, the
        // content moves up by 40, from -300 to -260. An edge at 0 or above changes nothing.
        m_helpView->setInnerPosition({0, y - std::min(entry->y() - entry->size().height + y, 0.0f)});
    }
    m_barIsNew = true;
    refreshBar(m_helpView);
}

// --- tips: a tap on an entry opens it in a dialog --------------------------------------------------

void gameOption::button_tips_Action(engine::Widget*)
{
    if (m_page != Tips) {
        showPage(Tips);
        readEntries("master_loading_tips", "tips_id", "tips_subject", "tips_text");
        // The reaction of the last tip becomes the motion until a tip is opened, which picks
        // another. An empty table leaves the motion as it was.
        if (const picojson::array& tips = masterRows("master_loading_tips"); !tips.empty()) {
            mynetdata->chara_motion = "motion_dl/" + trim(columnText(tips.back(), "reaction"));
        }
        setTipsList();
    }
    playSound(SE_DECIDE);
}

void gameOption::setTipsList()
{
    if (!m_tipsView) {
        return;
    }
    m_tipsView->removeAllChildren();
    std::vector<engine::Node*> entries;
    for (std::size_t i = 0; i < option_list.size(); ++i) {
        const Entry entry = makeEntry(option_list[i].title, [this, i] {
            setTipsWindow(int(i));
            playSound(SE_POP);
        });
        entries.push_back(m_tipsView->add(entry.button, kEntryZ, int(i)));
    }
    // Buttons are anchored at the middle of their upper edge, hence half the width as x. Help
    // passes 0 because its boxes are anchored at the left.
    stack(*m_tipsView, entries, m_tipsView->size().width * 0.5f, kEntryGap);
    m_tipsView->jumpToTop();
    m_barIsNew = true;
    refreshBar(m_tipsView);
}

// Fills the one tip dialog that all entries share and puts a newly made guide into it. An index
// outside the list leaves the dialog as it is.
void gameOption::setTipsWindow(int index)
{
    if (index < 0 || index >= std::ssize(option_list)) {
        return;
    }
    const OPTION_LIST& tip = option_list[std::size_t(index)];
    m_tip->setVisible(true);
    if (auto* ok = m_tip->find<engine::Button>("Button_dialog_ok")) {
        wire(*ok, [this](engine::Widget* sender) { button_dialog_close_Action(sender); });
    }
    // The cross is hidden, which leaves the OK button to close the dialog.
    if (engine::Node* cross = m_tip->child("Button_dialog_close")) {
        cross->setVisible(false);
    }
    setChildText(m_tip, "Title_text", tip.title);
    setChildText(m_tip, "Text_tutorial", tip.text);

    // The guide of the tip before is still in the dialog, as closing only hides it. Without this,
    // the figures would pile up.
    if (m_guide) {
        m_guide->removeFromParent();
    }
    // The remainder picks one of the three motions, index 0 to 2, and the choice is kept in the
    // session as well.
    mynetdata->chara_motion = kGuideMotions[engine::random31() % std::size(kGuideMotions)];
    auto guide = makeCitizen(kGuide);
    guide->setScale(kGuideScale);
    // The sprite in the layout only marks the spot: it is hidden, and the guide stands 60 below
    // its position.
    if (engine::Node* place = m_tip->child("Sprite_chara")) {
        place->setVisible(false);
        guide->setPosition(place->x(), place->y() - kGuideDrop);
    }
    guide->play(mynetdata->chara_motion);
    m_guide = m_tip->add(guide, 0, kGuideName);
}

void gameOption::button_dialog_close_Action(engine::Widget*)
{
    // Hidden, not removed, so that setTipsWindow can fill and show it again.
    m_tip->setVisible(false);
    playSound(SE_CANCEL);
}
