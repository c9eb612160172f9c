/*
 * Answers questions about city halls, central objects, building categories and the special
 * buildings of events and raids straight from the master tables. Each look-up walks its table from
 * the top and takes the first row that fits; without one it gives 0, false or an empty text. No
 * result is stored, so the answers follow whatever tables are loaded at the time.
 */
#include "records/catalogue_lookups.h"

#include "records/catalogue.h"
#include "records/master_data.h"
#include "records/session.h"

// Look-ups that read the master tables as they are. They are asked per card or per load, not per frame.

namespace {
// Long names are kept, so that a walk over a table allocates nothing.
const std::string kCityhallGrade = "cityhall_grade";
const std::string kCentralObjectId = "central_object_id";
const std::string kRaidObjectId = "raid_object_id";

// A hall has one row per grade, so both numbers must fit; findMasterRow, which compares a single
// column, would not do.
int cityhallGrade(int cityhall_id, int grade, const char* column)
{
    for (const picojson::value& row : masterRows("master_cityhall_grade")) {
        // The -1 keeps a row that lacks one of these columns from passing for id 0 or grade 0.
        if (columnInt(row, "cityhall_id", -1) == cityhall_id && columnInt(row, kCityhallGrade, -1) == grade) {
            return columnInt(row, column);
        }
    }
    return 0;
}
} // namespace

int searchImageCityhallStorage(int cityhall_id, int grade)
{
    return cityhallGrade(cityhall_id, grade, "extend_storage");
}

int searchImageCityhallExp(int cityhall_id, int grade)
{
    return cityhallGrade(cityhall_id, grade, "exp");
}

int searchImageCityHall(int cityhall_id)
{
    const picojson::value* row = findMasterRow("master_cityhall", "cityhall_id", cityhall_id);
    // 0 means either that the hall is unknown or that its row names no object.
    return row ? columnInt(*row, "object_id") : 0;
}

int searchImageCastumID(int central_object_id)
{
    const picojson::value* row = findMasterRow("master_central_object", kCentralObjectId, central_object_id);
    return row ? columnInt(*row, "object_id") : 0;
}

int searchImageCastumRate(int object_id, std::string& rate_type, std::string& detail)
{
    const picojson::value* row = findMasterRow("master_central_object", "object_id", object_id);
    // For an unknown object both texts stay as the caller set them; only the returned 0 tells.
    if (!row) {
        return 0;
    }
    rate_type = columnText(*row, "rate_type");
    detail = columnLocalText(*row, "central_object_detail");
    return columnInt(*row, "rate");
}

std::string searchImageBuildCategoryName(int id)
{
    // The catalogue numbers subcategories from 0 and the table from 1: subcategory 4 is looked up
    // as 5. An id that the catalogue does not know leads to an empty name.
    const BuildingImageData* object = searchImageObjetPtr(id);
    const picojson::value* row =
        object ? findMasterRow("master_satisfaction_subcategory", "subcategory_id", object->subcategory + 1)
               : nullptr;
    return row ? columnLocalText(*row, "subcategory_name") : "";
}

bool searchFactoryUnlock(int id)
{
    // That a row exists is the whole answer; its contents are not looked at.
    return findMasterRow("master_object_rebuild_condition", "object_id", id) != nullptr;
}

// Returns 1 if the building belongs to the session's event. The rates are tested in the order
// character, drop, event point, and the first of at least 1 sets the kind: rates of 0, 5 and 10
// give 2.
int getEventSpBuild(int object_id, int* kind)
{
    for (const picojson::value& row : masterRows("master_event_sp_object")) {
        if (columnInt(row, "event_id") == mynetdata->event_id &&
            columnInt(row, "sp_object_id") == object_id) {
            *kind = columnInt(row, "sp_character_rate") >= 1     ? 1
                    : columnInt(row, "sp_drop_rate") >= 1        ? 2
                    : columnInt(row, "sp_event_point_rate") >= 1 ? 3
                                                                 : 0;
            // Also reached with kind 0, for a listed building whose rates are all below 1. When
            // the function returns 0, kind has not been written.
            return 1;
        }
    }
    return 0;
}

int getRaidSpBuild(int raid_object_id, int* character_id, std::string* type_name)
{
    for (const picojson::value& row : masterRows("master_raid_object")) {
        // Rows marked as deleted are passed over; a row without that column counts as present.
        if (columnInt(row, "flg_deleted") == 0 && columnInt(row, kRaidObjectId) == raid_object_id) {
            *character_id = columnInt(row, "raid_character_id");
            // If the raid type is unknown, type_name keeps the caller's text, though the character
            // is set and 1 is returned.
            if (const auto* type =
                    findMasterRow("master_raid_type", "raid_type_id", columnInt(row, "raid_type_id"))) {
                *type_name = columnLocalText(*type, "raid_name");
            }
            return 1;
        }
    }
    return 0;
}
