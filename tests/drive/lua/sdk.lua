-- The Android side's SDKs, as tests see them.
local sdk = {}

function sdk.expect(found, expected)
    if found ~= expected then error(("\nexpected: %s\nfound:    %s"):format(tostring(expected), tostring(found)), 2) end
end

-- The calls since the last time: "Class.method('text', 7) method()".
function sdk.calls()
    local lines = {}
    for i, call in ipairs(driver.calls()) do
        for k, value in ipairs(call.arguments) do
            call.arguments[k] = type(value) == "string" and "'" .. value .. "'" or tostring(value)
        end
        lines[i] = (call.class == "" and "" or call.class .. ".") .. call.name .. "(" .. table.concat(call.arguments, ", ") .. ")"
    end
    return table.concat(lines, " ")
end

-- The log since the last time, an entry a line; all but plain messages begin with their kind: "Error: ...".
function sdk.log()
    local lines = {}
    for i, entry in ipairs(driver.log()) do lines[i] = (entry.kind == "Message" and "" or entry.kind .. ": ") .. entry.text end
    return table.concat(lines, "\n")
end

-- Sends a message, and runs the frame in which it arrives.
function sdk.send(object, method, text)
    driver.message(object, method, text)
    driver.wait()
end

-- A JSON object with a value of its own for each of the texts and numbers named, and a function that checks a record for them.
function sdk.answerWith(texts, numbers)
    local values, members = {}, { '"unknown":[1]' }
    for name in texts:gmatch("%S+") do
        values[name], members[#members + 1] = "SECRET " .. name, ('"%s":"SECRET %s"'):format(name, name)
    end
    for name in (numbers or ""):gmatch("%S+") do
        values[name], members[#members + 1] = #members, ('"%s":%d'):format(name, #members)
    end
    return "{" .. table.concat(members, ",") .. "}", function(record)
        for name, value in pairs(values) do assert(record[name] == value, name) end
    end
end

return sdk
