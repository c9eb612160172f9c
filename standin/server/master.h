#pragma once

#include "standin/server/calendar.h"
#include "standin/server/json.h"
#include <cstdint>
#include <map>
#include <optional>

namespace standin {

// One row of a master table; what is missing reads as 0 or "".
class Row
{
public:
    explicit Row(const Object* members = nullptr) : m_members(members) {}
    explicit operator bool() const { return m_members != nullptr; }
    int number(const char* column) const; // also of a text that holds a number
    std::string text(const char* column) const;
    std::vector<int> numbers(const char* column) const;

private:
    const Object* m_members;
};

// What the game may be told about an object, in one place.
struct ObjectInfo
{
    int id = 0, width = 1, height = 1, maxLevel = 1;
    int category = 0, subcategory = 0; // as in the table, counted from 1
    int rarity = 0, stamina = 0;
    int product[2] = {0, 0};
    std::string upgradeType;
    int shopId = 0, price = 0, cityLevel = 0; // the first shop row; shopId 0 = not on sale
    std::string shopType;

    bool isRoad() const { return category == 6; }
    bool isFactory() const { return category == 3; }
    bool isPlant() const { return category == 7; }
    bool isDecoration() const { return category == 5; }
};

// The master tables as files to hand out and as rows to look things up in.
class Master
{
public:
    struct File
    {
        std::string name;
        std::string content;
        int version = 0;
        int parts = 1;
        std::string part(int number) const; // from 1
    };

    // `months`: what comes each month is there for all of these; without them as the tables tell it.
    void load(const std::string& folder, std::optional<Months> months = {});
    const std::vector<File>& files() const { return m_files; }
    const File* file(const std::string& name) const;
    int version() const { return m_version; }

    const std::vector<Row>& table(const std::string& name) const;
    Row find(const std::string& table, const char* column, int value) const; // first match
    Row find(const std::string& table, const char* column, int value, const char* column2, int value2) const;
    Row grade(int objectId, int level) const;

    const ObjectInfo* object(int id) const;
    const std::map<int, ObjectInfo>& objects() const { return m_objects; }

private:
    void buildObjects();

    std::vector<File> m_files;
    int m_version = 0;
    Object m_data;
    std::map<std::string, std::vector<Row>> m_tables;
    std::map<int, ObjectInfo> m_objects;
    std::map<std::pair<int, int>, Row> m_grades;
};

} // namespace standin
