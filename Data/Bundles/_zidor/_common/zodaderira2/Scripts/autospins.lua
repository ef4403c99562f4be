-- Holding SPIN brings so many spins. A player who falls asleep keeps the rest of the chips.
local spinsInARow = 100

function CountDown()
  local left = GetWritableModelElement("AutoSpinsRemaining")
  if left < 0 then return end -- the player has ended them
  left = left == 1 and spinsInARow or left - 1 -- the button says 1, whatever their number
  SetWritableModelValue("AutoSpinsRemaining", left == 1 and -1 or left, "int")
end
