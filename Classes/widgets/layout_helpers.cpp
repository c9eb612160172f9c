/*
 * Loads layouts, converts design lengths to the screen, fills in texts and clears downloaded
 * files. The text helpers build on each other: followText sets the first text through setChildText
 * and then leaves a timer on the child that sets it again. removeLocalFile resets the stored
 * versions before it deletes the files they belong to.
 */
#include "widgets/layout_helpers.h"

#include "engine/director.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "engine/settings.h"
#include "records/text.h"

#include <string_view>
#include <vector>

namespace {

constexpr float kDesignWidth = 800;
constexpr float kDesignHeight = 480;
constexpr int kFirstResourceVersion = 170; // the lowest that the login accepts

constexpr std::string_view kMasterStart = "master_";
constexpr std::string_view kMasterEnd = ".json";
constexpr std::string_view kResourceStart = "res_";

} // namespace

engine::Ref<engine::Node> loadNodeEX(const std::string& name)
{
    // The name is the editor's, the file loaded is the exported one: "Shop.csd" loads "Shop.csb".
    return engine::loadLayout(Replace(name, ".csd", ".csb"));
}

float calcScreenScaleWidth(float x)
{
    // On a visible width of 1200 the factor is 1.5, so a length of 10 becomes 15. Width and height
    // have separate factors, so a shape scaled by both is stretched when the screen isn't 5:3.
    return x * (engine::director().visibleSize().width / kDesignWidth);
}

float calcScreenScaleHeight(float x)
{
    return x * (engine::director().visibleSize().height / kDesignHeight);
}

engine::Ref<engine::Text> createLabel(const std::string& text, int size, const std::string& font)
{
    return engine::make<engine::Text>(text, float(size), font);
}

engine::Text* setChildText(engine::Node* parent, const std::string& childName, const std::string& text,
                           int fontSize, const std::string& fontName)
{
    engine::Text* child = parent ? parent->find<engine::Text>(childName) : nullptr;
    if (!child) {
        return nullptr;
    }
    child->setText(text);
    if (!fontName.empty()) {
        child->setFont(fontName == "empty" ? std::string_view() : std::string_view(fontName));
    }
    if (fontSize > 0) {
        child->setFontSize(float(fontSize));
    }
    return child;
}

engine::Text* followText(engine::Node* parent, const std::string& childName,
                         std::function<std::string()> tells)
{
    // `tells` runs here once even when the child doesn't exist, so it must be callable at once.
    engine::Text* child = setChildText(parent, childName, tells());
    if (child) {
        // The timer sits on the child whose pointer it holds. Whatever `tells` refers to must stay
        // valid for as long as the timer runs.
        child->every(0, "follow", [child, tells = std::move(tells)](float) { child->setText(tells()); });
    }
    return child;
}

void removeLocalFile(bool masters, bool resources)
{
    engine::Settings& settings = engine::settings();
    if (resources) {
        settings.setInt("res_ver", kFirstResourceVersion);
    }
    // Names are only collected in the loop; deleting waits until the versions are written.
    std::vector<std::string> gone;
    for (const std::string& name : engine::files().list()) {
        std::string_view file = name;
        if (masters && file.starts_with(kMasterStart)) {
            if (file.ends_with(kMasterEnd)) {
                file.remove_suffix(kMasterEnd.size());
                // Only the ending was cut off, so the file's own "master_" stays in the key:
                // "master_definition.json" gives "master_master_definition".
                std::string versionKey = std::string(kMasterStart).append(file);
                // The default of -1 tells a missing key from a stored 0, so no key is made for a
                // table that has none.
                if (settings.getInt(versionKey, -1) >= 0) {
                    settings.setInt(versionKey, 0);
                }
                gone.push_back(name);
            }
        } else if (resources && file.starts_with(kResourceStart)) {
            gone.push_back(name);
        }
    }
    settings.flush(); // first: what is missing is fetched again, also when the program ends here
    for (const std::string& name : gone) {
        engine::files().remove(name);
    }
    settings.flush(); // a full phone has room for it only now
}
