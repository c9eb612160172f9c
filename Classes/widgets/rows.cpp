/*
 * Builds scrolling lists and the parts their rows are made of: texts, sprites and pictures loaded
 * by URL. RowList::begin() hangs an empty list in the parent, the caller appends rows, and end()
 * adds the scroll bar, which measures the list on creation and so has to come after the rows. List
 * and bar are held by weak references, so both may vanish with their parent.
 */
#include "widgets/rows.h"

#include "engine/sprite.h"
#include "widgets/profile_images.h"
#include "widgets/scroll_bar.h"

engine::ListView& RowList::begin(engine::Node& parent, const Frame& frame)
{
    // The bar is a child of the list's parent and would outlive the list, so both are taken out
    // here.
    remove();
    auto list = engine::make<engine::ListView>();
    list->setAnchor(0.5f, 0.5f);
    list->setPosition(frame.place);
    list->setSize(frame.size);
    list->setItemMargin(frame.gap);
    m_z = frame.z;
    m_list = parent.add(list, frame.z);
    return *list;
}

void RowList::end()
{
    if (!m_list) {
        return;
    }
    m_list->jumpToTop();
    if (m_list->itemCount() == 0) {
        return;
    }
    m_bar = ScrollBarView::create(m_list.get(), m_z, 1);
    // The callback has its own weak reference to the bar and does nothing once the bar is gone.
    m_list->onScroll([bar = m_bar](engine::ScrollView&, engine::ScrollEvent event) {
        if (event == engine::ScrollEvent::Scrolling && bar) {
            bar->refresh();
        }
    });
}

void RowList::jumpToPercent(float percent)
{
    // Without a bar, as after end() on an empty list, the list isn't moved either.
    if (m_list && m_bar) {
        m_list->jumpToPercent(percent);
        m_bar->follow();
    }
}

void RowList::remove()
{
    if (m_bar) {
        m_bar->removeFromParent();
    }
    if (m_list) {
        m_list->removeFromParent();
    }
}

void ProfilePictures::add(engine::Node& row, const std::string& disp_user_id, const std::string& image,
                          engine::Vec2 place, float width)
{
    const auto picture = WebImageData::createData("", "");
    if (!picture) {
        return;
    }
    picture->setPosition(place);
    // One factor for both directions: a picture 100 wide with a width of 50 is scaled by 0.5.
    picture->setScale(width / picture->size().width);
    row.add(picture);
    picture->initWithUrl_Base64(profileImageUrl(disp_user_id, image));
    m_waiting.emplace_back(picture);
}

void ProfilePictures::check()
{
    // Pictures that went away with their row are dropped here too, so rows can be removed without
    // telling this class.
    std::erase_if(m_waiting,
                  [](const auto& picture) { return !picture || picture->urlCheck(picture->name()); });
}

engine::Text& addText(engine::Node& row, const std::string& text, engine::Vec2 place, const TextLook& look)
{
    auto label = engine::make<engine::Text>(text, look.size, engine::kGameFont);
    label->setTextColor(look.color);
    if (look.area.width > 0) {
        label->setArea(look.area);
    }
    label->setAlign(look.align, engine::VAlign::Center);
    label->setAnchor(look.anchor.x, look.anchor.y);
    label->setPosition(place);
    return *row.add(label);
}

engine::Sprite& addSprite(engine::Node& row, const std::string& file, engine::Vec2 place)
{
    auto sprite = engine::make<engine::Sprite>(file);
    sprite->setPosition(place);
    return *row.add(sprite);
}
