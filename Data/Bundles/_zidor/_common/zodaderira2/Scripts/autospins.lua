-- Holding SPIN starts this many spins. Players who fall asleep keep the rest of their chips. Buttons for other numbers
-- of spins need a script of their own: here, 1 stands for a held button.
local spinsInARow = 100

function CountDown()
  local left = GetWritableModelElement("AutoSpinsRemaining")
  if left < 0 then return end -- the player has stopped the spins
  left = left == 1 and spinsInARow or left - 1 -- the button starts them with 1
  SetWritableModelValue("AutoSpinsRemaining", left == 1 and -1 or left, "int")
end
