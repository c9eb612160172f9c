/*
 * Starts a headless, silent engine for each test and gives the tests the names, pages and English
 * texts of the layouts. pages() reads which nodes belong to a page, and show() uses these lists to
 * switch the nodes that nodeAt() finds. translate() walks a loaded tree and replaces its texts by
 * way of a table built once from both string files.
 */
#include "layouts.h"

#include "engine/text.h"
#include "folders.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

using namespace engine;

namespace {

const std::string kSource = BRICKHAVEN_SOURCE;

std::map<std::string, std::string> readTexts(const std::string& language)
{
    static const std::regex entry("\"(ls[0-9_]+)\" = \"(.*)\";");
    std::ifstream file(kSource + "/standin/resources/texts/" + language + ".lproj/Localizable.strings");
    std::map<std::string, std::string> texts;
    for (std::string line; std::getline(file, line);) {
        std::smatch parts;
        if (std::regex_match(line, parts, entry)) {
            texts[parts[1]] = std::regex_replace(parts[2].str(), std::regex(R"(\\n)"), "\n");
        }
    }
    return texts;
}

std::string english(const std::string& japanese)
{
    // Joins the two files over their keys, once per process. When two keys share one Japanese
    // text, emplace() keeps the English of the key that sorts first.
    static const std::map<std::string, std::string> known = [] {
        std::map<std::string, std::string> texts;
        auto translated = readTexts("en");
        for (const auto& [key, text] : readTexts("ja")) {
            if (!text.empty()) {
                texts.emplace(text, translated[key]);
            }
        }
        return texts;
    }();
    const auto found = known.find(japanese);
    return found == known.end() ? japanese : found->second;
}

} // namespace

void Layouts::SetUp()
{
    Platform platform;
    platform.writableDir = testing::TempDir();
    platform.resourceDir = BRICKHAVEN_RESOURCES;
    platform.windowHeight = m_screenHeight;
    platform.headless = platform.silent = true;
    start(std::move(platform));
    engine::launch(*this);
}

void Layouts::TearDown()
{
    stop();
}

void Layouts::launch()
{
    director().createView("layouts");
    director().setDesignSize(800, 480);
}

std::vector<std::string> Layouts::names()
{
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(kSource + "/standin/resources/layouts")) {
        names.push_back(file.path().stem().string());
    }
    // The order of a directory_iterator is unspecified; sorting makes runs comparable.
    std::sort(names.begin(), names.end());
    return names;
}

void Layouts::translate(Node& node)
{
    if (auto* text = dynamic_cast<Text*>(&node)) {
        text->setText(english(text->text()));
    }
    for (const Ref<Node>& child : node.children()) {
        translate(*child);
    }
}

std::vector<Layouts::Page> Layouts::pages(const std::string& layout)
{
    std::vector<Page> pages;
    std::ifstream file(kSource + "/tests/standin/layouts/pages.txt");
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::string name, word;
        Page page;
        // A line "shop main: Panel #12" gives the layout "shop", the page "main" and two node
        // paths.
        words >> name >> page.name;
        if (name == layout) {
            page.name.pop_back(); // its colon
            while (words >> word) {
                page.shown.push_back(word);
            }
            pages.push_back(page);
        }
    }
    return pages.empty() ? std::vector<Page>{{}} : pages;
}

void Layouts::show(Node& root, const std::string& layout, const Page& shown)
{
    // Goes through all pages, not just the wanted one: a node named on some page is visible only
    // if the wanted page names it too. Nodes that no page names keep their state.
    for (const Page& page : pages(layout)) {
        for (const std::string& path : page.shown) {
            if (Node* node = nodeAt(root, path)) {
                node->setVisible(std::count(shown.shown.begin(), shown.shown.end(), path) > 0);
            }
        }
    }
}

Node* nodeAt(Node& root, const std::string& path)
{
    Node* node = &root;
    std::istringstream parts(path);
    // Ends at the first missing part, so the result is null; an empty path gives the root.
    for (std::string part; node && std::getline(parts, part, '/');) {
        node = part[0] == '#' ? node->child(std::stoi(part.substr(1))) : node->child(part);
    }
    return node;
}
