-- Holding SPIN starts this many spins. The limit keeps a player who falls asleep from losing all chips. Buttons for other
-- numbers of spins need their own script, because this one treats 1 as a held button.
local spinsInARow = 100

function CountDown()
  local left = GetWritableModelElement("AutoSpinsRemaining")
  if left < 0 then return end -- the player has stopped the spins
  left = left == 1 and spinsInARow or left - 1 -- the button starts auto spins with 1
  SetWritableModelValue("AutoSpinsRemaining", left == 1 and -1 or left, "int")
end
