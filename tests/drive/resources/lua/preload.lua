local step = dofile(os.getenv("DRIVE") .. "/lua/preload.lua")
function GetDontReleaseResPath() return { "Models/Gate.prefab.z3kext" } end
return step
