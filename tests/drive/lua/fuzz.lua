-- Random input for a driver script: short and the same in each run, unless FUZZ_SEED and FUZZ_ROUNDS in the environment
-- say otherwise.
--
--     local fuzz = require("fuzz")
--     for _ = 1, fuzz.rounds(500) do pcall(read, fuzz.damaged(goodFile)) end
local fuzz = {}

local seed = tonumber(os.getenv("FUZZ_SEED")) or 1
io.stderr:write("FUZZ_SEED=", seed, "\n")   -- ctest shows the output of failed tests only
local state = seed % 2147483646 + 1

function fuzz.rounds(usual) return tonumber(os.getenv("FUZZ_ROUNDS")) or usual end

-- From 1 to n; the same series on every interpreter.
function fuzz.random(n)
    state = (state * 16807) % 2147483647
    return state % n + 1
end

function fuzz.pick(list) return list[fuzz.random(#list)] end

function fuzz.bytes(count)
    local bytes = {}
    for i = 1, count do bytes[i] = string.char(fuzz.random(256) - 1) end
    return table.concat(bytes)
end

local counts = { "\255\255\255\255", "\255\255\255\127", "\0\0\0\128", "\0\0\0\0" }

-- With up to four faults: cut off, a byte changed or put in, or four bytes made a hostile count.
function fuzz.damaged(bytes)
    for _ = 1, fuzz.random(4) do
        local place, fault = fuzz.random(#bytes + 1), fuzz.random(6)
        local head = bytes:sub(1, place - 1)
        if fault == 1 then
            bytes = head
        elseif fault == 2 then
            bytes = head .. fuzz.bytes(1) .. bytes:sub(place)
        elseif fault == 3 then
            bytes = head .. fuzz.pick(counts) .. bytes:sub(place + 4)
        else
            bytes = head .. fuzz.bytes(1) .. bytes:sub(place + 1)
        end
    end
    return bytes
end

return fuzz
