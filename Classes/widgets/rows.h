#pragma once

#include "engine/scroll.h"
#include "engine/text.h"

#include <string>
#include <string_view>
#include <vector>

class ScrollBarView;
class WebImageData;

// What the lists of the windows are made of. Places and sizes are those of the 800 × 480 design.

// A list of rows with its scroll bar. A new one takes the place of the one before.
//     engine::ListView& list = m_rows.begin(*m_root, {.place = kPlace, .size = kSize, .gap = 10});
//     for (…) list.append(row);
//     m_rows.end();
class RowList
{
public:
    struct Frame
    {
        engine::Vec2 place; // of the middle
        engine::Size size;
        float gap = 0; // between two rows
        int z = 0;
    };
    engine::ListView& begin(engine::Node& parent, const Frame& frame);
    void end();                        // shown from the top
    void jumpToPercent(float percent); // 0 = top
    void remove();
    engine::ListView* view() const { return m_list.get(); }

private:
    engine::Weak<engine::ListView> m_list;
    engine::Weak<ScrollBarView> m_bar;
    int m_z = 0;
};

// The players' pictures in rows. They arrive one by one: check() now and then shows those that have come.
class ProfilePictures
{
public:
    void add(engine::Node& row, const std::string& disp_user_id, const std::string& image, engine::Vec2 place,
             float width);
    void check();
    void clear() { m_waiting.clear(); }

private:
    std::vector<engine::Weak<WebImageData>> m_waiting;
};

struct TextLook
{
    float size = 14;
    engine::Color color = engine::kWhite;
    engine::Size area{}; // none: as large as the text
    engine::Vec2 anchor{0.5f, 0.5f};
    engine::Align align = engine::Align::Center;
};
engine::Text& addText(engine::Node& row, const std::string& text, engine::Vec2 place, const TextLook& look);
engine::Sprite& addSprite(engine::Node& row, const std::string& file, engine::Vec2 place);
