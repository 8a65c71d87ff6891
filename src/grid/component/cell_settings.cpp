/*
 * Copies what is set of each cell out of a grid and back in, matching by position: the place of an
 * entry or record is the cell's index. Both setters work in the same order: BeginSetting applies
 * pending changes, a loop writes to the cells that pass the filter, and EndSetting redraws once
 * for all of them. The text is written from the list that CellGetSettings returns, and read
 * through SplitConfig and ReadRecord.
 */
#include "grid/component/cell_settings.h"

#include "engine/core/log.h"
#include "engine/files/text_pieces.h"
#include "grid/component/velmorant.h"
#include "grid/geometry/misc.h"

namespace grid {

namespace {

// How many fields a record needs to have each of these.
constexpr std::size_t withTerritory = 2, withColor = 6, withTexture = 7, withTag = 8;

// Reads as many fields as there are and fills in the rest. "1,3" gives a visible cell of territory
// 3 without a surface, texture 0; "1,3,0.5,1,0,0" gives it a half transparent red and texture -1.
VMRConfigEntry ReadRecord(std::span<const std::string_view> fields)
{
    auto number = [&](int field) {
        // Text that is no number, and infinite or undefined values, count as 0.
        const float value = ParseFloat(fields[field]).value_or(0);
        return IsFinite(value) ? value : 0;
    };
    VMRConfigEntry entry;
    // Any first character but 0 means visible. It can be read without a check because SplitConfig
    // leaves no empty field.
    entry.visible = !fields.empty() && fields[0][0] != '0';
    entry.territoryIndex = fields.size() >= withTerritory ? Misc::FastConvertToInt(fields[1]) : 0;
    if (fields.size() >= withColor && number(2) > 0)
        entry.color = {number(3), number(4), number(5), number(2)};
    entry.textureIndex = fields.size() >= withTexture ? Misc::FastConvertToInt(fields[6]) : -1;
    // -1 remains only beside a colour; with neither a colour nor a texture the entry gets 0, the
    // value that stands for no surface.
    if (entry.textureIndex <= 0 && entry.color.a <= 0)
        entry.textureIndex = 0;
    entry.tag = fields.size() >= withTag ? Misc::FastConvertToInt(fields[7]) : 0;
    return entry;
}

bool Passes(const TerritoryFilter& filter, int territory)
{
    // No filter lets every territory pass, but a filter with an empty list lets none.
    return !filter || ArrayExtensions::Contains(*filter, territory);
}

/// Applies pending changes, so that the cells stay what they are. False when there are none.
bool BeginSetting(Velmorant& grid, std::size_t recordCount)
{
    grid.CheckChanges();
    // A different count is only logged. Records beyond the last cell find no cell and are skipped,
    // and cells beyond the last record stay as they are.
    if (grid.Cells().Count() > 0 && recordCount != grid.Cells().All().size())
        Log::Warning("Vorls 2D Config component has different cell count than grid itself.");
    return grid.Cells().Count() > 0;
}

void ShowSurface(Velmorant& grid, int index, const VMRConfigEntry& entry)
{
    // An entry with neither leaves the cell's present surface alone.
    if (entry.color.a > 0 || entry.textureIndex > 0)
        grid.Surfaces().CellToggleRegionSurface(index, true, entry.color, false, entry.textureIndex);
}

void EndSetting(Velmorant& grid)
{
    // The flags have to be set before the redraw, which is what acts on them.
    grid.Changes().needUpdateTerritories = grid.Changes().isDirty = true;
    grid.Redraw();
}

}   // namespace

void VMRConfigEntry::Describe(ClassRecord<VMRConfigEntry>& c)
{
    c.Value();
    c.Field("visible", &VMRConfigEntry::visible);
    c.Field("territoryIndex", &VMRConfigEntry::territoryIndex);
    c.Field("color", &VMRConfigEntry::color);
    c.Field("textureIndex", &VMRConfigEntry::textureIndex);
    c.Field("tag", &VMRConfigEntry::tag);
    c.Field("canCross", &VMRConfigEntry::canCross);
}

std::vector<VMRConfigEntry> CellGetSettings(Velmorant& grid)
{
    std::vector<VMRConfigEntry> entries(grid.Cells().Count());
    for (const Cell& cell : grid.Cells().All()) {
        // A removed cell keeps the default entry instead of being left out, so that those after it
        // stay at their own index.
        if (!cell.removed) {
            entries[cell.index] = {cell.visibleSelf,
                                   cell.territoryIndex,
                                   grid.Surfaces().CellGetColor(cell.index),
                                   grid.Surfaces().CellGetTextureIndex(cell.index),
                                   cell.tag,
                                   cell.canCross};
        }
    }
    return entries;
}

void CellSetSettings(Velmorant& grid, std::span<const VMRConfigEntry> entries, const TerritoryFilter& filter)
{
    // The empty list is turned away first because the search for the highest territory needs at
    // least one entry.
    if (entries.empty() || !BeginSetting(grid, entries.size()))
        return;
    // Taken over all entries, even those the filter leaves out. A highest territory of 4 gives 5
    // territories, a negative one gives 1, and the result never exceeds MAX_TERRITORIES.
    const int highest = std::ranges::max(entries, {}, &VMRConfigEntry::territoryIndex).territoryIndex;
    grid.Territories().SetCount(std::clamp(highest, 0, MAX_TERRITORIES - 1) + 1);
    for (int index = 0; index < std::ssize(entries); ++index) {
        const VMRConfigEntry& entry = entries[index];
        Cell* cell = grid.Cells().Get(index);
        if (!cell || !Passes(filter, entry.territoryIndex))
            continue;
        cell->territoryIndex = entry.territoryIndex;
        cell->visibleSelf = entry.visible;
        cell->canCross = entry.canCross;
        grid.Cells().CellSetTag(index, entry.tag);
        ShowSurface(grid, index, entry);
    }
    EndSetting(grid);
}

std::string CellGetConfigurationData(Velmorant& grid)
{
    std::string text;
    const std::vector<VMRConfigEntry> entries = CellGetSettings(grid);
    for (int index = 0; index < std::ssize(entries); ++index) {
        const VMRConfigEntry& entry = entries[index];
        text += index > 0 ? ";" : "";
        // Visibility is asked of the grid here, not taken from the entry, which holds the cell's
        // own flag.
        text += (grid.Cells().CellIsVisible(index) ? "1," : "0,") +
                std::to_string(grid.Cells().CellGetTerritoryIndex(index));
        // Alpha comes first, as ReadRecord expects, and three decimals are kept: a third is
        // written as 0.333.
        for (float channel : {entry.color.a, entry.color.r, entry.color.g, entry.color.b})
            text += ',' + FormatNumber(channel, "0.000");
        text += ',' + std::to_string(entry.textureIndex) + ',' + std::to_string(entry.tag);
    }
    return text;
}

void CellSetConfigurationData(Velmorant& grid, std::string_view cellData, const TerritoryFilter& filter)
{
    const std::vector<std::string_view> records = SplitConfig(cellData, ';');
    if (!BeginSetting(grid, records.size()))
        return;
    for (int index = 0; index < std::ssize(records); ++index) {
        const std::vector<std::string_view> fields = SplitConfig(records[index], ',');
        const VMRConfigEntry entry = ReadRecord(fields);
        Cell* cell = grid.Cells().Get(index);
        // A record of nothing but commas has no fields and leaves its cell alone. One without a
        // territory passes any filter, so "0" hides its cell in all cases.
        if (!cell || fields.empty() || (fields.size() >= withTerritory && !Passes(filter, entry.territoryIndex)))
            continue;
        cell->visibleSelf = entry.visible;
        // Only fields that are present are written. Whether the cell can be crossed isn't part of
        // the text and stays as it was.
        if (fields.size() >= withTerritory)
            cell->territoryIndex = entry.territoryIndex;
        if (fields.size() >= withTag)
            grid.Cells().CellSetTag(index, entry.tag);
        ShowSurface(grid, index, entry);
    }
    EndSetting(grid);
}

std::vector<VMRConfigEntry> ParseConfigEntries(std::string_view config)
{
    std::vector<VMRConfigEntry> entries;
    for (std::string_view record : SplitConfig(config, ';'))
        entries.push_back(ReadRecord(SplitConfig(record, ',')));
    return entries;
}

std::vector<std::string_view> SplitConfig(std::string_view text, char separator)
{
    std::vector<std::string_view> pieces = SplitText(text, separator);
    // What follows an empty piece moves up: "1,3;;0,2" gives two records, the second for cell 1. A
    // separator at the end adds nothing.
    std::erase(pieces, std::string_view());
    return pieces;
}

}   // namespace grid
