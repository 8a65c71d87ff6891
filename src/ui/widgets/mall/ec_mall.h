#pragma once

#include "engine/core/classes/class_record.h"

#include <unordered_map>

// The mall's catalogue, from "Configs/malldata.xml". What its numbers mean is up to the scripts and the server.
//
//     <mall>
//       <item_list>
//         <item id="1">
//           <name value="Potion"/> <templ_id value="501"/> <is_hot value="true"/> <restrict_prof value="0x0C"/>
//           <payments><payment type="1" price="20"/></payments>
//         </item>
//       </item_list>
//       <mall_tree>
//         <page name="Supplies"> <entry id="1" showmodel="false"/> </page>
//       </mall_tree>
//     </mall>
namespace pugi {
class xml_node;
}

namespace ui {

using namespace engine;

/// One good.
struct ECMallItem
{
    static void Describe(ClassRecord<ECMallItem>& c);

    int ID = 0;
    std::optional<std::string> Name;
    int TemplID = 0;   // the template of the game item that is sold
    int Count = 0;
    bool IsNew = false;
    bool IsPromote = false;
    bool IsHot = false;
    bool IsTimeLimit = false;
    int OriginalPrice = 0;
    int RestrictLevelMin = 0;
    int RestrictLevelMax = 0;
    int RestrictVIPLevel = 0;
    std::uint32_t RestrictProf = 0;
    std::uint32_t RestrictGender = 0;
    int SellBeginTime = 0;
    int SellEndTime = 0;
    int cmn_uselimit_to_buy = 0;
    int BuyType = 0;   // 1: the buyer enters a number
    int PaymentType = 0;
    int CurrentPrice = 0;
};

/// An entry of a page.
struct ECMallCatalogItem
{
    static void Describe(ClassRecord<ECMallCatalogItem>& c);

    int ID = 0;        // of the good
    int ItemTID = 0;   // its `TemplID`; 0 when there is no such good
    bool ShowModel = false;
};

/// A page.
struct ECMallCatalog
{
    static void Describe(ClassRecord<ECMallCatalog>& c);

    std::optional<std::string> Name;
    std::vector<std::shared_ptr<ECMallCatalogItem>> ItemList;
};

class ECMall
{
public:
    static void Describe(ClassRecord<ECMall>& c);

    /// Replaces goods and pages by those of the file, and returns 1. Of two goods with one id the first stays. Throws
    /// for a missing or malformed file: the whole goods and pages before the fault are kept then, without `ItemTID`.
    int LoadMallData();

    /// Both return null when there is none; the second, the first such good of the file.
    std::shared_ptr<ECMallItem> GetItem(int id) const;
    std::shared_ptr<ECMallItem> FindItemByTid(int tid) const;
    const std::vector<std::shared_ptr<ECMallCatalog>>& GetCatalogList() const { return CatalogList; }

private:
    void ReadSections(pugi::xml_node root);
    void AddItem(std::shared_ptr<ECMallItem> item);

    std::unordered_map<int, std::shared_ptr<ECMallItem>> ItemMap;
    std::vector<std::shared_ptr<ECMallItem>> m_itemsInOrder;
    std::vector<std::shared_ptr<ECMallCatalog>> CatalogList;
};

}   // namespace ui
