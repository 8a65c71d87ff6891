#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/maths/color.h"

#include <span>

// What is set of each cell, taken from a grid and given back: as a list, and as a text. The text has a record for each
// cell, joined by ";", and a record the fields
//
//     visible (0 or 1), territory, alpha, red, green, blue, texture number, tag       1,3,0.500,1.000,0.000,0.000,2,7
namespace grid {

using namespace engine;

class Velmorant;

struct VMRConfigEntry
{
    static void Describe(ClassRecord<VMRConfigEntry>& c);

    bool visible = false;
    int territoryIndex = 0;
    Color color;   // all zero: no surface
    int textureIndex = 0;
    int tag = 0;
    bool canCross = false;
};

/// Only cells of these territories are set; none: all are.
using TerritoryFilter = std::optional<std::vector<int>>;

std::vector<VMRConfigEntry> CellGetSettings(Velmorant& grid);
/// The grid's number of territories becomes the highest one named, plus 1. Redraws.
void CellSetSettings(Velmorant& grid, std::span<const VMRConfigEntry> entries, const TerritoryFilter& filter = {});

std::string CellGetConfigurationData(Velmorant& grid);
/// A cell keeps what a short record lacks. Redraws.
void CellSetConfigurationData(Velmorant& grid, std::string_view cellData, const TerritoryFilter& filter = {});
/// What a short record lacks gets its default, and no cell can be crossed.
std::vector<VMRConfigEntry> ParseConfigEntries(std::string_view config);

/// Without the empty pieces.
std::vector<std::string_view> SplitConfig(std::string_view text, char separator);

}   // namespace grid
