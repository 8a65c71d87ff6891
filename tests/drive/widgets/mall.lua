-- The mall's catalogue: out of a package, cut off at every byte, and with malformed values.
local units, write = require("units"), require("write_file")
local folder = EntryPoint.AssetsPath
local first = [[
<item id="5">
  <name value="生命药水"/><templ_id value="501"/><count value="9"/><count value="3"/><original_price value="30"/>
  <is_new value="TRUE"/><is_hot value="false"/><is_promote value="True"/><is_time_limit value="true"/>
  <restrict_level_min value="10"/><restrict_level_max value="60"/><restrict_vip_level_min value="2"/>
  <restrict_prof value="0x0C"/><restrict_gender value="0xffffffff"/><need_input_num value="true"/>
  <sell_begin_time value="100"/><sell_end_time value="200"/><cmn_uselimit_to_buy value="-4"/><Name value="ignored"/>
  <payments><!-- the first counts --><pay type="1" price="20"/><pay type="2" price="99"/></payments>
</item>]]
local head = "<mall><other><item id='1'/></other><item_list>" .. first
local whole = head .. [[
<good id="2"><templ_id value="501"/><count value=""/><need_input_num value=""/><payments/></good>
<item id="5"/></item_list>
<mall_tree><page name="Hot"><entry id="2" showmodel="true"/><entry id="77"/></page><page/></mall_tree>
<item_list><item id="8"/></item_list></mall>]]
local mall = ECMall.ECMall()

-- Packages are opened at the start, so this client makes one for a second client.
if not os.getenv("MALL_IS_PACKED") then
    write(folder .. "/sources/malldata.xml", whole)
    local command = "cd '%s' && mkdir package && '%s' package sources package/configs.png && " ..
        "MALL_IS_PACKED=1 %s --drive '%s'"
    local script = os.getenv("DRIVE") .. "/widgets/mall.lua"
    assert(os.execute(command:format(folder, os.getenv("PACK"), os.getenv("CLIENT"), script)) == 0)
    return
end

driver.log()
assert(mall:Init() == 1)
local log = driver.log()
assert(#log == 1 and log[1].text == "Failed to add duplicate mall item, ID: 5")
local potion, bare = mall:GetItem(5), mall:GetItem(2)
for field, value in pairs({
    ID = 5, Name = "生命药水", TemplID = 501, Count = 3, OriginalPrice = 30, IsNew = true, IsHot = false, IsPromote = true,
    IsTimeLimit = true, RestrictLevelMin = 10, RestrictLevelMax = 60, RestrictVIPLevel = 2, RestrictProf = 12,
    RestrictGender = 2 ^ 32 - 1, BuyType = 1, SellBeginTime = 100, SellEndTime = 200, cmn_uselimit_to_buy = -4,
    PaymentType = 1, CurrentPrice = 20,
}) do
    assert(potion[field] == value, field)
end
assert(bare.Name == nil and bare.Count == 0 and bare.CurrentPrice == 0 and mall:GetItem(8) and not mall:GetItem(1))
assert(bare.BuyType == 0)
assert(mall:FindItemByTid(501) == potion and mall:FindItemByTid(7) == nil)
mall:GetCatalogList()[2].Name = "written"
assert(mall:GetCatalogList()[2].Name == "written", "the objects themselves")

assert(mall:LoadMallData() == 1)
local pages = mall:GetCatalogList()
assert(#pages == 2 and pages[1].Name == "Hot" and pages[2].Name == nil and #pages[2].ItemList == 0)
local shown, unknown = unpack(pages[1].ItemList)
assert(shown.ID == 2 and shown.ItemTID == 501 and shown.ShowModel and unknown.ItemTID == 0 and not unknown.ShowModel)

-- A plain file hides the package's.
local function fails(text, message)
    write(folder .. "/configs/malldata.xml", text)
    units.raises(message, mall.Init, mall)
end
for length = 0, #whole - 1 do
    fails(whole:sub(1, length), "Configs/malldata.xml")
    assert((mall:GetItem(5) ~= nil) == (length >= #head), "a good is kept when it is whole: " .. length)
end
assert(mall:GetItem(8) and mall:GetCatalogList()[1].ItemList[1].ItemTID == 0)

for _, property in ipairs({
    "<count value='1.5'/>", "<templ_id value=''/>", "<templ_id value='2147483648'/>", "<is_hot value='1'/>",
    "<restrict_prof value='0x'/>", "<restrict_prof value='0x100000000'/>", "<payments><pay price='x'/></payments>", "<a></b>",
}) do
    fails(head .. "<item id='6'>" .. property .. "</item><item id='7'/></item_list></mall>", "Configs/malldata.xml")
    assert(mall:GetItem(5) and not mall:GetItem(6) and not mall:GetItem(7), property)
end
