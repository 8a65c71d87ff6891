-- The kind of an id is the top byte of the number's own bits.
local tests = { "ISPLAYERID", "ISNPCID", "ISMATTERID", "ISSUBOBJECTID", "ISDYNBLDID", "ISMODELPROXYRENDERMODEL" }
local function id(topByte) return math.ldexp(1.25, topByte * 16 + 1 - 1023) end
for number, kind in pairs { [id(0)] = 1, [id(1)] = 2, [id(2)] = 3, [id(3)] = 4, [id(4)] = 5, [-id(0)] = 6,
                            [id(5)] = 0, [-id(1)] = 0, [12] = 0 } do
    for i, name in ipairs(tests) do assert(ID_FILTER[name](number) == (i == kind), name .. " of " .. number) end
end
