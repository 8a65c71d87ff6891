-- What `./run --workshop` shows: the level tools of resources/scenes/workshop.json. The table is a global, for the console.
workshop = {}

local maker, sampler, pen, figure

function workshop.NewLandscape()
    maker:DestroyFilledCube()
    maker:DestroyCube()
    maker._seedX, maker._seedZ = 100 * math.random(), 100 * math.random()
    maker:CreateCube()
    maker:SettingsChanged()
    maker:CreateFilledCube()
end

-- An adventurer whom the joystick steers.
local function newFigure()
    local object = Resources.Load("skill_assets/hero"):Instantiate()
    object.name = "figure"
    local body = object:AddComponent("CharacterController")
    body.center, body.height, body.radius = _Vector3Ctor_(0, 0.9, 0), 1.8, 0.4
    object:AddComponent("ThirdPersonCharacterForTest").m_MoveSpeedMultiplier = 4
    local controls = Scene.Find("Controls"):GetComponent("InputManager")
    object:AddComponent("ThirdPersonUserControlForTest").m_InputManager = controls
    return object
end

function StartQHVEditor()
    Scene.Load("workshop")
    maker = Scene.Find("landscape"):GetComponent("RandomMapMaker")
    sampler = Scene.Find("yard"):GetComponent("NavSample")
    pen = Scene.Find("board"):GetComponent("DrawLine")
    figure = newFigure()
    assert(sampler:LoadBin("scenes/workshop.nav"))
    workshop.NewLandscape()
end

function TickGame()
    -- The sampler takes every click, also one that is meant for the joystick or the board.
    sampler.enabled = not (Input.ButtonWentDown(MouseButton.Left) and Input.IsOverUi(-1))
    if Input.KeyWentDown(Key.N) then workshop.NewLandscape() end
    if Input.KeyWentDown(Key.C) then pen:Clear() end
    if figure.position.y < -20 then figure.position = _Vector3Ctor_(0, 2, 0) end
end

function LateTickGame() end
function OnApplicationPause() end
