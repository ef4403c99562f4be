-- The complete sequence of a machine: it spins, a win reveals three chests, the player picks one, and the game goes on.
local hasAnswer

function Open()
  RegisterForEvent("SPIN_RESULT_RECEIVED", function() hasAnswer = true end)
  Actions.RunJsonSequence("Base", "InitState_enter")
  DispatchEvent("CHANGE_STATE", "Rest")
end

function Invite() end -- called by the shared sequence

function Rest()
  Yield(Button, "SetSpinButtonState", {"spin"})
  Yield(Button, "Enable")
end

-- A player who gets no answer may press again before the spin has ended. In the state OnSpin, that press would have no
-- effect, so the spin has its own state.
function OnSpin() DispatchEvent("CHANGE_STATE", "Play") end

function Play()
  hasAnswer = false
  Actions.RunJsonSequence("Base", "Turn")
  local hasWon = hasAnswer and EvaluateTrigger("Won") -- Won checks the last answer, maybe of an older spin
  DispatchEvent("CHANGE_STATE", hasWon and "Pick" or "Rest")
end

local prizes = {500, 200, 100}

function Pick()
  local picked
  for i, prize in ipairs(prizes) do
    local place = Vector3((i - 2) * 210, 110, -60)
    local chest = Actions.AttachObject("test", "Chest", "Chest" .. i, nil, place)
    chest:RegisterButtonPressedCallback(function(pressed)
      picked = picked or pressed
      if picked == pressed then pressed:Find("Prize"):RollUpText("{0}", 0, prize, 0.3) end
    end)
  end
  while not picked do WaitEndOfFrame() end
  local claim = ClaimUtil:AddCurrencyClaim(prizes[tonumber(picked.Name:sub(-1))], CurrencyType.Chips)
  YieldIEnum(CelebrationProxy:ShowSmallWinCelebration(claim, 1.2))
  for i in ipairs(prizes) do Actions.DestroyObject(GetObjectWithTag("Chest" .. i)) end
  DispatchEvent("CHANGE_STATE", "Rest")
end
