-- The end of the log, as the host tells it, for whoever wants to see it in the game.
console = { lines = {} }

function OnOzmicLog(kind, text)
    local lines = console.lines
    if #lines == 100 then table.remove(lines, 1) end
    lines[#lines + 1] = text
end
