/*
 * Turns HTML into plain text in one pass, without building a tree. The reader takes markup off the
 * front of m_rest and appends to m_text: comments vanish, some tags become line breaks, and the
 * rest is copied by character or entity. Every step consumes at least one byte, so broken markup
 * cannot stall the loop. White space in the source collapses, so line breaks come from tags alone.
 */
#include "engine/pagetext.h"

#include "engine/utf8.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace engine {
namespace {

struct Entity
{
    std::string_view name, text;
};
constexpr Entity kEntities[] = {{"amp", "&"},  {"lt", "<"},      {"gt", ">"},     {"quot", "\""},
                                {"apos", "'"}, {"nbsp", " "},    {"copy", "©"},   {"reg", "®"},
                                {"yen", "¥"},  {"middot", "・"}, {"hellip", "…"}, {"ndash", "–"},
                                {"mdash", "—"}};
constexpr std::string_view kNotShown[] = {"script", "style", "noscript", "template", "svg"};
constexpr std::string_view kParagraphs[] = {"p", "title", "h1", "h2", "h3", "h4", "h5", "h6"};
constexpr std::string_view kOwnLine[] = {"div",     "li",     "ul",     "ol", "tr", "table", "hr",  "section",
                                         "article", "header", "footer", "dt", "dd", "pre",   "body"};

std::string encoded(unsigned long code)
{
    std::string text;
    // Control characters, surrogates and numbers beyond Unicode give an empty text, and
    // character() then leaves the reference as it was written.
    if (code < 0x20 || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) {
        return text;
    }
    appendUtf8(text, char32_t(code));
    return text;
}

// The text of an entity between "&" and ";"; empty when there is none of that name.
std::string entity(std::string_view name)
{
    if (name.starts_with('#')) {
        // Both "#65" and "#x41" give "A". Without digits strtoul returns 0, which encoded() turns
        // down.
        const bool hex = name.size() > 1 && (name[1] == 'x' || name[1] == 'X');
        return encoded(std::strtoul(std::string(name.substr(hex ? 2 : 1)).c_str(), nullptr, hex ? 16 : 10));
    }
    for (const Entity& known : kEntities) {
        if (known.name == name) {
            return std::string(known.text);
        }
    }
    return {};
}

class Reader
{
public:
    explicit Reader(std::string_view html) : m_rest(html) {}

    std::string read()
    {
        while (!m_rest.empty()) {
            if (m_rest.starts_with("<!--")) {
                skipBehind("-->");
            } else if (m_rest.size() > 1 && m_rest[0] == '<' &&
                       (std::isalpha(uint8_t(m_rest[1])) || m_rest[1] == '/' || m_rest[1] == '!')) {
                tag();
            } else {
                character();
            }
        }
        while (!m_text.empty() && (m_text.back() == '\n' || m_text.back() == ' ')) {
            m_text.pop_back();
        }
        return std::move(m_text);
    }

private:
    void skipBehind(std::string_view mark)
    {
        // If the mark is missing, the rest of the page is dropped.
        const size_t at = m_rest.find(mark);
        m_rest.remove_prefix(at == m_rest.npos ? m_rest.size() : at + mark.size());
    }

    void tag()
    {
        const bool closing = m_rest[1] == '/';
        std::string name;
        for (size_t i = closing ? 2 : 1; i < m_rest.size() && std::isalnum(uint8_t(m_rest[i])); ++i) {
            name += char(std::tolower(uint8_t(m_rest[i])));
        }
        skipBehind(">");
        if (!closing && std::ranges::find(kNotShown, name) != std::end(kNotShown)) {
            // The content is skipped unread, since a script may hold '<' signs that are no tags.
            // The second skip takes what remains of the closing tag.
            skipBehind("</" + name);
            skipBehind(">");
        } else if (name == "br") {
            // The first br ends the line, a second one leaves an empty line, and a third adds
            // nothing.
            endLine(m_text.ends_with('\n') ? 2 : 1);
        } else if (std::ranges::find(kParagraphs, name) != std::end(kParagraphs)) {
            endLine(2);
        } else if (std::ranges::find(kOwnLine, name) != std::end(kOwnLine)) {
            endLine(1);
            if (name == "li" && !closing) {
                m_text += "・";
            }
        }
    }

    // The text then ends in at least so many line breaks.
    void endLine(size_t breaks)
    {
        while (m_text.ends_with(' ')) {
            m_text.pop_back();
        }
        const size_t last = m_text.find_last_not_of('\n');
        if (last != m_text.npos) {
            // "Abc" with 2 breaks grows to 3 + 2 = 5 characters; another call with 1 or 2 leaves
            // it at 5. An empty text gets no breaks, so the result never starts with blank lines.
            m_text.resize(std::max(m_text.size(), last + 1 + breaks), '\n');
        }
    }

    void character()
    {
        if (m_rest[0] == '&') {
            // The ';' must lie within 12 bytes of the '&', counting both. Otherwise, or if the
            // name is unknown, the '&' is copied as an ordinary character.
            const size_t end = m_rest.substr(0, 12).find(';');
            const std::string text = end == m_rest.npos ? "" : entity(m_rest.substr(1, end - 1));
            if (!text.empty()) {
                m_text += text;
                m_rest.remove_prefix(end + 1);
                return;
            }
        }
        const char c = m_rest[0];
        m_rest.remove_prefix(1);
        // The cast matters: bytes of UTF-8 sequences could be negative as char, which isspace does
        // not allow.
        if (!std::isspace(uint8_t(c))) {
            m_text += c;
        } else if (!m_text.empty() && m_text.back() != ' ' && m_text.back() != '\n') {
            m_text += ' ';
        }
    }

    std::string_view m_rest;
    std::string m_text;
};

} // namespace

std::string pageText(std::string_view html)
{
    return Reader(html).read();
}

} // namespace engine
