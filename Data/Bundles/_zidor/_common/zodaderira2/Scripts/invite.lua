-- While the machine is idle, a wave regularly runs across the reels to invite the player to spin.
local secondsBetween = 7
local spins = 0 -- number of spins so far; a new spin stops the wave

local function swell(cell)
  cell:TweenLocalScaleTo(0.16, Vector3(1.14, 1.14, 1), SlotEaseType.SineOut, true)
  cell:TweenLocalScaleTo(0.3, Vector3.one, SlotEaseType.SineIn, true)
end

local function wave()
  local begun = spins
  for place = 0, 6 do -- diagonals, from the upper left to the lower right
    for reel = 0, 4 do
      local row = place - reel
      local cell = row >= 0 and row <= 2 and GetObjectWithTag("Cell" .. reel .. row + 1)
      if cell then coroutine.wrap(swell)(cell) end
    end
    Wait(0.07)
    if spins ~= begun then return end
  end
end

function Invite()
  RegisterForEvent("CHANGE_STATE", function() spins = spins + 1 end)
  while true do
    local begun = spins
    Wait(secondsBetween)
    if spins == begun and not EvaluateTrigger("Won") then wave() end -- no wave while a win is shown
  end
end
