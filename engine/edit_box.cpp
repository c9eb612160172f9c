/*
 * Lets the user type a line of text into a widget. m_text holds the real text, and refresh derives
 * from it what m_shown displays, so a change of text, font, size or editing state ends in a
 * refresh. openBox names the one box being edited; typed text and touches reach it through
 * typeText and endTypingOutside. The began, ended and returned handlers run from posted calls,
 * though typing may bring began forward, while changed is called straight from type.
 */
#include "engine/edit_box.h"

#include "engine/canvas.h"
#include "engine/text.h"
#include "engine/timers.h"
#include "engine/utf8.h"

#include <SDL.h>

#include <algorithm>
#include <cctype>

namespace engine {
namespace {

constexpr float kBorder = 8;
constexpr float kCaretWidth = 2;

Weak<EditBox>& openBox()
{
    static Weak<EditBox> box;
    return box;
}

int characters(std::string_view text)
{
    // Continuation bytes do not count, so an "é" of two bytes is one character.
    return int(std::count_if(text.begin(), text.end(), [](char c) { return !isContinuation(c); }));
}

void removeLastCharacter(std::string& text)
{
    text = firstCharacters(text, characters(text) - 1);
}

bool hasKey(Keyboard keyboard, char key)
{
    switch (keyboard) {
    case Keyboard::Numeric:
        return key >= '0' && key <= '9';
    case Keyboard::Email:
    case Keyboard::Url:
        return key > ' ' && key <= '~';
    default:
        // The bytes of longer UTF-8 characters are negative where char is signed; the cast lets
        // them pass one by one, while control characters fail.
        return uint8_t(key) >= ' ';
    }
}

bool beginsSentence(const std::string& text)
{
    const size_t last = text.find_last_not_of(' ');
    // An empty text begins a sentence, and so does "Hi. ". After "Hi." alone the space is still
    // missing, so the 5 of "3.5" begins none.
    return last == text.npos ||
           (last + 1 < text.size() && std::string_view(".!?").find(text[last]) != text.npos);
}

} // namespace

EditBox::EditBox(Size size, std::string_view background, Insets insets) : m_insets(insets)
{
    m_touchable = true;
    if (!background.empty()) {
        m_background = textures().load(background);
    }
    // Made before setSize, which ends in refresh and needs m_shown.
    m_shown = make<Text>("", m_fontSize);
    m_shown->setAnchor(0, 0.5f);
    setSize(size);
}

EditBox::~EditBox() = default;

void EditBox::setText(std::string_view text)
{
    m_text = m_maxLength > 0 ? firstCharacters(text, m_maxLength) : std::string(text);
    refresh();
}

void EditBox::setFont(std::string_view font, float size)
{
    m_font = font;
    m_fontSize = size;
    refresh();
}

void EditBox::setTextColor(Color color)
{
    m_textColor = color;
    refresh();
}

void EditBox::setPlaceholder(std::string_view text)
{
    m_placeholder = text;
    refresh();
}

void EditBox::setPlaceholderFont(std::string_view font, float size)
{
    m_placeholderFont = font;
    m_placeholderSize = size;
    refresh();
}

void EditBox::setPlaceholderColor(Color color)
{
    m_placeholderColor = color;
    refresh();
}

void EditBox::setMaxLength(int characters)
{
    // A negative limit becomes 0, which means no limit.
    m_maxLength = std::max(characters, 0);
    setText(m_text);
}

void EditBox::setMasked(bool on)
{
    m_masked = on;
    refresh();
}

void EditBox::setSize(Size size)
{
    Widget::setSize(size);
    refresh();
}

// Shows as much as fits: the end while typing, else the beginning.
void EditBox::refresh()
{
    const bool empty = m_text.empty() && !m_editing;
    std::string shown = empty ? m_placeholder : m_text;
    if (m_masked && !empty) {
        shown.assign(size_t(characters(m_text)), '*');
    }
    std::replace(shown.begin(), shown.end(), '\n', ' ');
    m_shown->setFont(empty ? m_placeholderFont : m_font);
    m_shown->setFontSize(empty ? m_placeholderSize : m_fontSize);
    m_shown->setTextColor(empty ? m_placeholderColor : m_textColor);
    m_shown->setText(shown);
    const float room = size().width - 2 * kBorder;
    // Cuts one whole character per turn and measures again. Stopping at one character ends the
    // loop even in a box narrower than its two borders.
    while (m_shown->size().width > room && characters(shown) > 1) {
        if (m_editing) {
            size_t second = 0;
            readUtf8(shown, second);
            shown.erase(0, second);
        } else {
            removeLastCharacter(shown);
        }
        m_shown->setText(shown);
    }
}

void EditBox::clicked()
{
    Widget::clicked();
    open();
}

void EditBox::open()
{
    if (m_editing) {
        return;
    }
    // The other box closes before this one is entered, because close clears openBox.
    if (EditBox* other = openBox().get()) {
        other->close(true);
    }
    openBox() = this;
    m_editing = true;
    m_announced = false;
    refresh();
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_StartTextInput();
    }
    // By the time this runs the box may be gone or closed again, hence the weak reference and the
    // check.
    post([box = Weak<EditBox>(this)] {
        if (box && box->m_editing) {
            box->began();
        }
    });
}

void EditBox::began()
{
    if (!m_announced) {
        // Set before the handler runs, so that an opening is announced once, be it by the posted
        // call, the first typing or the close.
        m_announced = true;
        if (const auto callback = onBegan) {
            callback(*this);
        }
    }
}

void EditBox::type(std::string_view typed)
{
    // A handler may let go of the box, which must last until this returns.
    const Ref<EditBox> keep(this);
    began();
    bool done = false;
    const bool capitals = m_capitals && m_keyboard == Keyboard::SingleLine;
    // Read after began, whose handler may have called setText.
    std::string text = m_text;
    for (char c : typed) {
        if (c == '\n') {
            done = true;
            break;
        }
        if (c == '\b') {
            removeLastCharacter(text);
        } else if (hasKey(m_keyboard, c)) {
            text += capitals && beginsSentence(text) ? char(std::toupper(uint8_t(c))) : c;
        }
    }
    // With a limit of 3, "ab" and a typed "cd" become "abc". Typing more then changes nothing, and
    // onChanged is not called.
    if (m_maxLength > 0) {
        text = firstCharacters(text, m_maxLength);
    }
    if (m_editing && text != m_text) {
        m_text = text;
        refresh();
        if (const auto callback = onChanged) {
            callback(*this);
        }
    }
    if (done) {
        close(true);
    }
}

void EditBox::close(bool callbacks)
{
    if (!m_editing) {
        return;
    }
    m_editing = false;
    openBox() = nullptr;
    refresh();
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_StopTextInput();
    }
    if (!callbacks) {
        return;
    }
    post([box = Weak<EditBox>(this)] {
        const Ref<EditBox> keep(box.get());
        if (!keep || !keep->onStage()) {
            return;
        }
        keep->began(); // opened and closed at once
        if (const auto callback = keep->onEnded) {
            callback(*keep);
        }
        // The ended handler may have taken the box off the stage; then returned is not called.
        if (const auto callback = keep->onReturned; callback && keep->onStage()) {
            callback(*keep);
        }
    });
}

void EditBox::onExit()
{
    // Without this, openBox would still name a box that has left the stage, and typed text would
    // go on reaching it.
    close(false);
    Widget::onExit();
}

void EditBox::draw(Canvas& canvas)
{
    const Rect box{0, 0, size().width, size().height};
    if (m_background) {
        const Size picture = m_background->size();
        canvas.nineSlice(*m_background, {0, 0, picture.width, picture.height}, box, m_insets);
    }
    m_shown->setPosition(kBorder, size().height / 2);
    m_shown->drawWithin(canvas);
    if (m_editing) {
        // While editing, the end of the text is what shows, so the caret stands behind the last
        // character.
        const float x = kBorder + (m_text.empty() ? 0 : m_shown->size().width);
        canvas.fill({x, box.height * 0.2f, kCaretWidth, box.height * 0.6f}, m_textColor);
    }
}

void typeText(const std::string& text)
{
    if (EditBox* box = openBox().get()) {
        box->type(text);
    }
}

void endTypingOutside(Vec2 stagePoint)
{
    EditBox* box = openBox().get();
    if (box && !box->hitBy(stagePoint)) {
        box->close(true);
    }
}

} // namespace engine
