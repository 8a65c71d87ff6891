-- An image shows a sprite by its name in a template, which it keeps loaded.
local panels = require("panels")
local _, shown = panels.box(GUIRoot.GetQGUIRootObj(), "picture", 200, 200, 100, 100, "Image", "AtlasImage")
shown:SetAtlas(GameUtil.SyncLoad("chat/sprites.prefab.z3kext"):GetComponent("SpriteAsset"))
collectgarbage()
GameUtil.UnloadUnusedAssets()
driver.wait(5)
shown.Sprite = "lamp"
shown:MakePixelPerfect()
driver.wait()
assert(("%d %d %d"):format(driver.pixel(210, 200)) == "0 0 255" and shown.SourceImage.sprite.rect.width == 24)
assert(("%d %d %d"):format(driver.pixel(214, 200)) ~= "0 0 255", "of its own size")
