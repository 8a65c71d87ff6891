#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/textures/texture.h"
#include "grid/component/cell_settings.h"

namespace grid {

/// A snapshot of every cell's settings. It is given to the grid at its start, and whenever the grid on its object has
/// generated a map.
class VMRConfig final : public Component
{
public:
    static void Describe(ClassRecord<VMRConfig>& c);

    void LoadConfiguration();
    void SaveConfiguration(Velmorant* grid);
    /// Ends all surfaces of the grid.
    void Clear();
    /// The one on its object, else the scene's; logs when there is none.
    Velmorant* GetVMR() const;

    std::string title = "Optionally name this configuration editing this text.";
    std::string filterTerritories;   // "2,5": only cells of these territories are set
    std::vector<VMRConfigEntry> cellSettings;
    std::string config;   // the older form of `cellSettings`; read and emptied when it is created
    std::vector<AssetRef<Texture>> textures;

private:
    void Created() override;
    void Start() override { LoadConfiguration(); }
};

}   // namespace grid
