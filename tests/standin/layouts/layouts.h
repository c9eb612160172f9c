#pragma once

#include "engine/director.h"
#include "engine/layout.h"
#include "engine/loop.h"
#include "engine/node.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

// The layouts as the game shows them: one page at a time, with its texts in both languages.
class Layouts : public testing::Test, protected engine::Application
{
protected:
    void SetUp() override;
    void TearDown() override;
    void launch() override;
    void toBackground() override {}
    void toForeground() override {}

    static std::vector<std::string> names(); // of all layout files, without their ending
    // Puts the English text in the place of every Japanese one that the text tables know.
    static void translate(engine::Node& node);

    struct Page
    {
        std::string name; // empty: the layout has one page
        std::vector<std::string> shown;
    };
    static std::vector<Page> pages(const std::string& layout);
    static void show(engine::Node& root, const std::string& layout, const Page& page);

    int m_screenHeight = 480;
};

// "Panel/Child", "#12" for a tag; null without such a node.
engine::Node* nodeAt(engine::Node& root, const std::string& path);
