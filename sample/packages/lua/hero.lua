-- What the panels show of the player. A game would hear it from its server.
return {
    name = "Rowan",
    level = 12,
    health = 860,
    fullHealth = 1000,
    gold = 1500,
    -- Each from 0 to 100.
    attributes = {
        { "Strength", 88 }, { "Agility", 64 }, { "Spirit", 45 }, { "Wisdom", 58 }, { "Luck", 72 }, { "Stamina", 80 },
    },
}
