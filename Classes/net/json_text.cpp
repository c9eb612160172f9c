/*
 * Parses JSON with picojson through a context that counts nesting, so that text nested too deeply
 * fails instead of using up the stack.
 */
#include "net/json_text.h"

namespace {
constexpr int kDeepest = 32;

// The parser calls itself for each level; without a limit for objects too a hostile text would overrun the
// stack.
class Level : public picojson::default_parse_context
{
public:
    // below is how many levels may still open. The top has 32 and each child one less, so the 33rd
    // nested array or object is refused, while a plain value still passes at 0.
    Level(picojson::value* out, int below) : default_parse_context(out), m_below(below) {}

    bool parse_array_start() { return m_below > 0 && default_parse_context::parse_array_start(); }
    bool parse_object_start() { return m_below > 0 && default_parse_context::parse_object_start(); }
    template <class Iterator> bool parse_array_item(picojson::input<Iterator>& in, std::size_t)
    {
        auto& array = out_->template get<picojson::array>();
        array.emplace_back();
        Level item(&array.back(), m_below - 1);
        return picojson::_parse(item, in);
    }
    template <class Iterator> bool parse_object_item(picojson::input<Iterator>& in, const std::string& key)
    {
        // A key met twice uses the same member, so the later value stays.
        Level item(&out_->template get<picojson::object>()[key], m_below - 1);
        return picojson::_parse(item, in);
    }

private:
    int m_below;
};
} // namespace

bool parseJson(const std::string& text, picojson::value& json)
{
    Level top(&json, kDeepest);
    const char* begin = text.data();
    picojson::input<const char*> in(begin, begin + text.size());
    return picojson::_parse(top, in);
}
