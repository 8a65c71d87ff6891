#include "ui/widgets/mall/ec_mall.h"

#include "engine/core/log.h"
#include "engine/files/text.h"
#include "engine/files/xml.h"
#include "resources/afile_wrapper.h"

#include <charconv>

namespace ui {

namespace {

constexpr const char* mallFile = "Configs/malldata.xml";

[[noreturn]] void FailMallValue(pugi::xml_node element, const char* attribute, const char* expected)
{
    throw XmlError(std::string(mallFile) + ": " + expected + " expected as \"" + attribute + "\" of <" +
                       element.name() + ">, found \"" + element.attribute(attribute).value() + '"',
                   false);
}

// An attribute that is missing reads as none, 0 or false.

std::optional<std::string> MallText(pugi::xml_node element, const char* attribute = "value")
{
    const pugi::xml_attribute found = element.attribute(attribute);
    return found ? std::optional<std::string>(found.value()) : std::nullopt;
}

int MallNumber(pugi::xml_node element, const char* attribute = "value")
{
    const std::optional<int> number = ParseInt(element.attribute(attribute).as_string("0"));
    if (!number)
        FailMallValue(element, attribute, "a whole number");
    return *number;
}

bool MallFlag(pugi::xml_node element, const char* attribute = "value")
{
    const std::string word = LowerCase(element.attribute(attribute).as_string("false"));
    if (word != "true" && word != "false")
        FailMallValue(element, attribute, "true or false");
    return word == "true";
}

/// Behind a prefix of any two characters.
std::uint32_t MallMask(pugi::xml_node element)
{
    const std::string_view text = element.attribute("value").as_string("0x0");
    const char* end = text.data() + text.size();
    std::uint32_t mask = 0;
    const auto [stop, error] = std::from_chars(text.size() > 2 ? text.data() + 2 : end, end, mask, 16);
    if (error != std::errc() || stop != end)
        FailMallValue(element, "value", "a hexadecimal number");
    return mask;
}

void ReadPayment(ECMallItem& item, pugi::xml_node payments)
{
    if (const pugi::xml_node first = payments.find_child([](auto n) { return n.type() == pugi::node_element; })) {
        item.PaymentType = MallNumber(first, "type");
        item.CurrentPrice = MallNumber(first, "price");
    }
}

void ReadItemProperty(ECMallItem& item, pugi::xml_node element)
{
    using I = ECMallItem;
    static constexpr std::pair<std::string_view, int I::*> numbers[] = {
        {"templ_id", &I::TemplID},
        {"original_price", &I::OriginalPrice},
        {"restrict_level_min", &I::RestrictLevelMin},
        {"restrict_level_max", &I::RestrictLevelMax},
        {"restrict_vip_level_min", &I::RestrictVIPLevel},
        {"sell_begin_time", &I::SellBeginTime},
        {"sell_end_time", &I::SellEndTime},
        {"cmn_uselimit_to_buy", &I::cmn_uselimit_to_buy}};
    static constexpr std::pair<std::string_view, bool I::*> flags[] = {{"is_new", &I::IsNew},
                                                                       {"is_hot", &I::IsHot},
                                                                       {"is_promote", &I::IsPromote},
                                                                       {"is_time_limit", &I::IsTimeLimit}};

    const std::string_view name = element.name();
    for (const auto& [known, field] : numbers) {
        if (name == known)
            item.*field = MallNumber(element);
    }
    for (const auto& [known, field] : flags) {
        if (name == known)
            item.*field = MallFlag(element);
    }
    if (name == "name")
        item.Name = MallText(element);
    else if (name == "count")
        item.Count = *element.attribute("value").value() ? MallNumber(element) : 0;
    else if (name == "restrict_prof")
        item.RestrictProf = MallMask(element);
    else if (name == "restrict_gender")
        item.RestrictGender = MallMask(element);
    else if (name == "need_input_num")
        item.BuyType = LowerCase(element.attribute("value").value()) == "true" ? 1 : 0;   // any other word is no fault
    else if (name == "payments")
        ReadPayment(item, element);
}

std::shared_ptr<ECMallItem> ReadMallItem(pugi::xml_node element)
{
    auto item = std::make_shared<ECMallItem>();
    item->ID = MallNumber(element, "id");
    for (pugi::xml_node property : element.children())
        ReadItemProperty(*item, property);
    return item;
}

std::shared_ptr<ECMallCatalog> ReadMallPage(pugi::xml_node element)
{
    auto page = std::make_shared<ECMallCatalog>();
    page->Name = MallText(element, "name");
    for (pugi::xml_node entry : element.children()) {
        if (entry.type() == pugi::node_element) {
            const ECMallCatalogItem read{.ID = MallNumber(entry, "id"), .ShowModel = MallFlag(entry, "showmodel")};
            page->ItemList.push_back(std::make_shared<ECMallCatalogItem>(read));
        }
    }
    return page;
}

/// Of a text that broke off: removes the last good or page, unless it is whole. Half a good might cost nothing.
void DropBrokenRecord(pugi::xml_node root, std::string_view text)
{
    const pugi::xml_node last = root.last_child().last_child();
    if (last.type() != pugi::node_element || last.offset_debug() < 1)
        return;
    text.remove_prefix(static_cast<std::size_t>(last.offset_debug()) - 1);
    auto endsAt = [text](std::size_t bracket) {
        return bracket != text.npos && pugi::xml_document().load_buffer(text.data(), bracket + 1);
    };
    if (!endsAt(text.find('>')) && !endsAt(text.find('>', text.find(std::string("</") + last.name()))))
        last.parent().remove_child(last);
}

}   // namespace

void ECMallItem::Describe(ClassRecord<ECMallItem>& c)
{
    c.Field("ID", &ECMallItem::ID);
    c.Field("Name", &ECMallItem::Name);
    c.Field("TemplID", &ECMallItem::TemplID);
    c.Field("Count", &ECMallItem::Count);
    c.Field("IsNew", &ECMallItem::IsNew);
    c.Field("IsPromote", &ECMallItem::IsPromote);
    c.Field("IsHot", &ECMallItem::IsHot);
    c.Field("IsTimeLimit", &ECMallItem::IsTimeLimit);
    c.Field("OriginalPrice", &ECMallItem::OriginalPrice);
    c.Field("RestrictLevelMin", &ECMallItem::RestrictLevelMin);
    c.Field("RestrictLevelMax", &ECMallItem::RestrictLevelMax);
    c.Field("RestrictVIPLevel", &ECMallItem::RestrictVIPLevel);
    c.Field("RestrictProf", &ECMallItem::RestrictProf);
    c.Field("RestrictGender", &ECMallItem::RestrictGender);
    c.Field("SellBeginTime", &ECMallItem::SellBeginTime);
    c.Field("SellEndTime", &ECMallItem::SellEndTime);
    c.Field("cmn_uselimit_to_buy", &ECMallItem::cmn_uselimit_to_buy);
    c.Field("BuyType", &ECMallItem::BuyType);
    c.Field("PaymentType", &ECMallItem::PaymentType);
    c.Field("CurrentPrice", &ECMallItem::CurrentPrice);
}

void ECMallCatalogItem::Describe(ClassRecord<ECMallCatalogItem>& c)
{
    c.Field("ID", &ECMallCatalogItem::ID);
    c.Field("ItemTID", &ECMallCatalogItem::ItemTID);
    c.Field("ShowModel", &ECMallCatalogItem::ShowModel);
}

void ECMallCatalog::Describe(ClassRecord<ECMallCatalog>& c)
{
    c.Field("Name", &ECMallCatalog::Name);
    c.Field("ItemList", &ECMallCatalog::ItemList);
}

void ECMall::Describe(ClassRecord<ECMall>& c)
{
    c.Constructor<>();
    c.Method("Init", &ECMall::LoadMallData);
    c.Method("LoadMallData", &ECMall::LoadMallData);
    c.Method("GetItem", &ECMall::GetItem);
    c.Method("FindItemByTid", &ECMall::FindItemByTid);
    c.Method("GetCatalogList", &ECMall::GetCatalogList);
}

int ECMall::LoadMallData()
{
    *this = {};
    const std::string text = resources::AFileWrapper::af_ReadAllText(mallFile);
    pugi::xml_document document;
    try {
        ParseXml(document, text);
    } catch (const XmlError& error) {
        DropBrokenRecord(document.document_element(), text);
        ReadSections(document.document_element());
        throw XmlError(std::string(mallFile) + ": " + error.what(), error.isRootMissing);
    }
    ReadSections(document.document_element());

    for (const auto& page : CatalogList) {
        for (const auto& entry : page->ItemList) {
            if (const auto item = GetItem(entry->ID))
                entry->ItemTID = item->TemplID;
        }
    }
    return 1;
}

void ECMall::ReadSections(pugi::xml_node root)
{
    for (pugi::xml_node section : root.children()) {
        const std::string_view name = section.name();
        for (pugi::xml_node record : section.children()) {
            if (record.type() != pugi::node_element)
                continue;
            if (name == "item_list")
                AddItem(ReadMallItem(record));
            else if (name == "mall_tree")
                CatalogList.push_back(ReadMallPage(record));
        }
    }
}

void ECMall::AddItem(std::shared_ptr<ECMallItem> item)
{
    if (ItemMap.emplace(item->ID, item).second)
        m_itemsInOrder.push_back(std::move(item));
    else
        Log::Message("Failed to add duplicate mall item, ID: " + ToText(item->ID));
}

std::shared_ptr<ECMallItem> ECMall::GetItem(int id) const
{
    const auto found = ItemMap.find(id);
    return found != ItemMap.end() ? found->second : nullptr;
}

std::shared_ptr<ECMallItem> ECMall::FindItemByTid(int tid) const
{
    const auto found = std::ranges::find(m_itemsInOrder, tid, &ECMallItem::TemplID);
    return found != m_itemsInOrder.end() ? *found : nullptr;
}

}   // namespace ui
