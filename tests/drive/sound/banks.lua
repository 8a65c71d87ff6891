-- Banks: where they are found, who holds them, the reload, and damaged files.
local units, ears, fuzz, write = require("units"), require("ears"), require("fuzz"), require("write_file")
local man = SoundEventMan.Instance
local function read(name) return assert(io.open(ears.folder .. "/" .. name, "rb")):read("*a") end

-- Two references; a reload keeps them, stops the sounds with their notices, and reads the new file.
man:LoadBank("play_own")
man:LoadBank("play_own")
man:PlaySound("play_own", units.note "reloaded")
ears.mono(400, 1)
local small = read("play_own.bnk")
write(ears.folder .. "/play_own.bnk", read("play_own_new.bnk"))
SoundBankManager.ReloadAllBanksAfterAudioUpdated()
ears.silence()
units.heard "reloaded"
man:RemoveBank("play_own")
man:PlaySound("play_own", units.note "unloaded")
ears.mono(600, 1)
man:RemoveBank("play_own")
ears.silence()
units.heard "unloaded"
assert(man:PlaySound("play_own") == 0)
units.logged()

-- The shipped bank stands in for a damaged one, and the shipped "Init" stops its music.
write(ears.folder .. "/valley.bnk", small:sub(1, 100))
man:LoadBank("valley")
units.logged "the bank is cut short"
man:PlaySound("Play_music")
assert(ears.listen(nil, 1) > 0.05)
man:MakeStateToNull()
driver.wait(41)
ears.silence()

assert(man:LoadBank("missing"))
units.logged "there is no file missing.bnk"
man:LoadBank("../assets/tones")
units.logged "a name within the asset folder expected"

-- Damage among the events at the end, in the clip's header at the beginning, and in an Ogg clip.
local ogg = read("play_own_new.bnk")
for round = 1, fuzz.rounds(300) do
    local damaged = { small:sub(1, -71) .. fuzz.damaged(small:sub(-70)), fuzz.damaged(small:sub(1, 100)) .. small:sub(101),
        fuzz.damaged(ogg) }
    local file = assert(io.open(ears.folder .. "/damaged.bnk", "wb"))
    file:write(damaged[round % 3 + 1])
    file:close()
    man:LoadBank("damaged")
    man:PlaySound("play_own")
    driver.wait()
    man:RemoveBank("damaged")
end

-- The tool refuses what the client would, and what it doesn't know.
for source, complaint in pairs{
    ['{"events": [{"name": "a", "play": [{"clip": "tones.bnk"}]}]}'] = "a WAV or Ogg Vorbis file expected",
    ['{"events": [{"name": "a", "stop": [{"event": "b", "fades": 1}]}]}'] = 'has no "fades"',
    ['{"events": [{"name": "a"}, {"name": "A"}]}'] = "there are two events A",
} do
    write(ears.folder .. "/bad.json", source)
    local said = io.popen(("'%s' bank '%s/bad.json' '%s/bad.bnk' 2>&1"):format(os.getenv("PACK"), ears.folder, ears.folder)):read("*a")
    assert(said:find(complaint, 1, true), said)
end
