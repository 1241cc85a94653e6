const PHOTOSYNTHESIS = `Right, phones away, please. Last time we stopped at the leaf, and somebody asked a good question: if a plant makes its own food, what does it eat at night? Keep that in mind, we'll come back to it.

So, photosynthesis has two stages. The first one needs light, and it happens in the thylakoids, those little stacks in the chloroplast. Light hits the chlorophyll, an electron is knocked loose, and to replace it the plant takes water apart. That is where the oxygen comes from. Not from the carbon dioxide. From the water. Write that down, it is in every test.

The second stage is the Calvin cycle. It happens in the stroma and needs no light of its own, but it does need what the first stage has made: ATP and NADPH. With them the plant fixes carbon dioxide and builds sugar. Six turns of the cycle for one glucose.

Now, the question. At night the plant lives on the sugar that it stored as starch during the day. It breathes, just as we do. For Thursday, read pages 84 to 88 and draw the chloroplast with both stages in it. A drawing, not a photo of the book.`;

const DANTE = `We are still in the first canto. Dante is thirty-five, halfway along the road of life, and he has lost the straight path. The wood is dark, and he can't say how he came into it. Who remembers what the wood stands for? Yes, sin. But also confusion, and a country at war with itself.

He sees a hill with the sun on it, and starts to climb. Three beasts stand in his way: a leopard, a lion and a she-wolf. Lust, pride and greed, in the reading that most editions give. The wolf is the worst of them, because she is hungrier after she has eaten than before.

And then Virgil comes. Why Virgil, of all people? He is a poet, he has written about a journey to the underworld, and he is reason. Reason can lead Dante through Hell and up the mountain of Purgatory, but not into Paradise. For that he will need Beatrice.

For next week: learn the first nine lines by heart, and mark every word that has to do with fear.`;

const BELLS = `Sorry about the noise, the bells are being tested today. Well, let's use them. Listen: each one is higher than the one before, and then they come down again. What changes? Not how loud they are. The frequency.

A small bell swings faster than a large one. Twice as many swings in a second, and we hear the same note an octave higher. And notice how each one fades: the swings get smaller, but they don't get slower. That is why a bell stays in tune until you can't hear it any more.

We'll do the formulas on Tuesday, if it is quiet.`;

/** What was said in a lesson, going by its title. Every lesson without a text of its own was full of bells. */
export function lessonText(title: string): string {
  if (/photosynthesis/i.test(title)) return PHOTOSYNTHESIS;
  return /dante/i.test(title) ? DANTE : BELLS;
}
