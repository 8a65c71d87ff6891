/*
 * Moves cell settings between this component's stored fields and a grid. Loading gives the grid
 * the textures first and then the cell settings, narrowed by the territory filter; saving copies
 * both back. An old text form is converted on creation, so loading needs to know `cellSettings`
 * alone.
 */
#include "grid/component/vmr_config.h"

#include "engine/core/log.h"
#include "grid/component/velmorant.h"

namespace grid {

void VMRConfig::Describe(ClassRecord<VMRConfig>& c)
{
    c.Field("title", &VMRConfig::title);
    c.Field("filterTerritories", &VMRConfig::filterTerritories);
    c.Field("cellSettings", &VMRConfig::cellSettings);
    c.Field("config", &VMRConfig::config);
    c.Field("textures", &VMRConfig::textures);
}

void VMRConfig::Created()
{
    if (!config.empty())
        cellSettings = ParseConfigEntries(std::exchange(config, {}));
}

void VMRConfig::LoadConfiguration()
{
    // With nothing stored the grid is not even looked up, so no message is logged and its textures
    // stay.
    Velmorant* grid = cellSettings.empty() ? nullptr : GetVMR();
    if (!grid)
        return;
    if (!textures.empty())
        grid->Set(&GridSettings::textures, textures);
    TerritoryFilter filter;
    // A text such as "x" still leaves a filter, but an empty one; an empty text leaves none.
    if (!filterTerritories.empty())
        filter.emplace();
    for (std::string_view part : SplitConfig(filterTerritories, ',')) {
        if (const std::optional<int> territory = ParseInt(part))
            filter->push_back(*territory);
    }
    CellSetSettings(*grid, std::vector(cellSettings), filter);
}

void VMRConfig::SaveConfiguration(Velmorant* grid)
{
    if (grid) {
        textures = grid->Settings().textures;
        cellSettings = CellGetSettings(*grid);
    }
}

void VMRConfig::Clear()
{
    if (Velmorant* grid = GetVMR())
        grid->Surfaces().ClearAll();
}

Velmorant* VMRConfig::GetVMR() const
{
    Velmorant* grid = Object().Get<Velmorant>();
    grid = grid ? grid : Velmorant::instance();
    if (!grid)
        Log::Message("Velmorant not found!");
    return grid;
}

}   // namespace grid
