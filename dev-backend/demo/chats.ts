import { type Language, writtenAnswer } from '../answers/writtenAnswers';
import { QUICK_NOTES, UNNAMED_TOPIC } from '../records';

/** The chats of the demo student, as they might stand after a term. */

export interface DemoTopic {
  subject: string;
  title: string;
  daysAgo: number;
  pinned?: boolean;
  trashedDaysAgo?: number;
  chats: { title: string; lines: string[] }[];
}

const answer = (name: string, language: Language) => writtenAnswer(name, language).text;
const block = (kind: 'cards' | 'quiz', name: string, language: Language) => {
  const written = writtenAnswer(name, language);
  return `[[${kind}: title: ${written.title}\n${written[kind].join('\n')}]]`;
};

/** Lines alternate: the student asks, the tutor answers. */
export const DEMO_TOPICS: DemoTopic[] = [
  {
    subject: 'physics',
    title: 'Forces on an inclined plane',
    daysAgo: 0.1,
    chats: [
      {
        title: 'Why does a block slide?',
        lines: [
          'How do I work out the forces on an inclined plane?',
          answer('forces', 'en'),
          "So a heavy crate really doesn't slide faster? That feels wrong.",
          String.raw`It does feel wrong, because heavy things are harder to *hold*. But they are also harder to **get moving**, by exactly the same factor:

$$a = \frac{F}{m} = \frac{mg\sin\alpha}{m} = g\sin\alpha$$

Galileo tested this with bronze balls on a wooden ramp, since falling was too fast for his clocks.

What *does* change the result is friction: a rough crate loses to a smooth one, whatever they weigh.`,
          'And at which angle does it start to slide?',
          String.raw`At the angle where the pull just beats the friction: $mg\sin\alpha = \mu\,mg\cos\alpha$, so

$$\tan\alpha = \mu$$

| Surface | $\mu$ | Starts at |
|---|--:|--:|
| ice on ice | 0.1 | 6° |
| wood on wood | 0.4 | 22° |
| rubber on asphalt | 0.8 | 39° |

Put a book on your desk and lift one side slowly. You can measure $\mu$ with a protractor.`,
        ],
      },
      {
        title: 'Check my homework',
        lines: [
          '#7 on page 112: I get 3.2 m/s². Is that right?',
          'With $\\alpha = 30°$ and $\\mu = 0.2$, yes: $9.8 \\cdot (0.50 - 0.17) = 3.2\\ m/s^2$. You even kept the right number of digits.\n\nOne thing to add: write the **direction**, too. Your teacher will want to read *down the plane*.',
        ],
      },
    ],
  },
  {
    subject: 'physics',
    title: 'Pendulum lab report',
    daysAgo: 9,
    chats: [
      {
        title: 'Pendulum lab report',
        lines: [
          'We measured the period of a pendulum for four lengths. What should the report say?',
          String.raw`Start with the prediction, then show that your numbers keep to it:

$$T = 2\pi\sqrt{\frac{\ell}{g}}$$

[[chart: line
title: Period in seconds by length
25 cm: 1,02
50 cm: 1,43
75 cm: 1,75
100 cm: 2,01]]

Four sections are enough:

1. **Question:** does the period depend on the length, the mass or the angle?
2. **Set-up:** a sketch with $\ell$ drawn to the *centre* of the weight.
3. **Results:** the table, then the graph.
4. **What limits them:** your reaction time, about $0.2\ s$. Timing ten swings makes it ten times smaller.`,
        ],
      },
    ],
  },
  { subject: 'physics', title: UNNAMED_TOPIC, daysAgo: 16, chats: [{ title: '', lines: [] }] },
  {
    subject: 'calculus',
    title: 'Derivatives',
    daysAgo: 1,
    pinned: true,
    chats: [
      {
        title: 'What is a derivative?',
        lines: [
          'Can you explain derivatives with a picture?',
          answer('derivatives', 'en'),
          '6x - 4',
          'Exactly! The $7$ disappears because a constant never changes, and $3x^2$ gives $6x$.\n\nNow the other way round: where is the tangent of $3x^2 - 4x + 7$ horizontal?',
          'When 6x - 4 = 0, so x = 2/3',
          `Right, and that is the vertex of the parabola:

[[plot: 3x^2 - 4x + 7]]

You have just found a minimum with nothing but a derivative.`,
        ],
      },
      {
        title: 'Flashcards',
        lines: [
          "Make flashcards from this topic's materials and this chat",
          `Here you go. Answer before you turn them over.\n\n${block('cards', 'derivatives', 'en')}`,
        ],
      },
    ],
  },
  {
    subject: 'calculus',
    title: 'Parabolas and quadratic equations',
    daysAgo: 4,
    chats: [
      {
        title: 'Parabolas',
        lines: [
          'How do I draw a parabola quickly?',
          answer('parabola', 'en'),
          'Quiz me!',
          `Three questions, no calculator:\n\n${block('quiz', 'parabola', 'en')}`,
        ],
      },
    ],
  },
  {
    subject: 'calculus',
    title: 'Probability with two dice',
    daysAgo: 19,
    chats: [
      {
        title: 'Two dice',
        lines: [
          'Why is 7 the most likely sum of two dice?',
          String.raw`Because most pairs lead to it. Count them:

[[chart: bar
title: Ways to throw each sum
4: 3
5: 4
6: 5
7: 6
8: 5
9: 4
10: 3]]

Out of $6 \cdot 6 = 36$ pairs, six give a $7$, so $P(7) = \frac{6}{36} = \frac{1}{6}$. A $12$ has only one pair: $P(12) = \frac{1}{36}$.`,
        ],
      },
    ],
  },
  {
    subject: 'biology',
    title: 'Photosynthesis',
    daysAgo: 2,
    chats: [
      {
        title: 'Photosynthesis',
        lines: [
          'Explain photosynthesis so that I can explain it to my sister',
          answer('photosynthesis', 'en'),
        ],
      },
    ],
  },
  {
    subject: 'biology',
    title: 'Cell division',
    daysAgo: 12,
    chats: [
      {
        title: 'Mitosis and meiosis',
        lines: [
          'I always mix up mitosis and meiosis',
          `Think of what the body **needs**: a plaster for your knee, or the start of somebody new.

| | Mitosis | Meiosis |
|---|---|---|
| Needed for | growing and healing | egg and sperm cells |
| Divisions | 1 | 2 |
| New cells | 2, identical | 4, all different |
| Chromosomes | 46 stay 46 | 46 become 23 |

A word to hold on to: me**i**osis makes **i**ndividuals.`,
        ],
      },
    ],
  },
  {
    subject: 'italian',
    title: 'Inferno, canto V',
    daysAgo: 3,
    chats: [
      {
        title: 'Paolo e Francesca',
        lines: [
          'Mi aiuti con il commento al canto V di Dante?',
          answer('dante', 'it'),
          'Interrogami',
          `Vediamo che cosa ti è rimasto:\n\n${block('quiz', 'dante', 'it')}`,
        ],
      },
    ],
  },
  {
    subject: 'italian',
    title: 'I promessi sposi: don Abbondio',
    daysAgo: 14,
    chats: [
      {
        title: 'Don Abbondio',
        lines: [
          'Don Abbondio è un personaggio cattivo?',
          `No, ed è proprio questo il punto: è un uomo **che ha paura**.

> Il coraggio, uno non se lo può dare.

Manzoni lo descrive come *un vaso di terra cotta, costretto a viaggiare in compagnia di molti vasi di ferro*. Nel tema puoi seguire tre passi:

1. **Che cosa fa:** obbedisce ai bravi e rimanda le nozze.
2. **Perché:** pensa solo a salvarsi.
3. **Che cosa ne pensa Manzoni:** ride di lui, ma non lo assolve.`,
        ],
      },
    ],
  },
  {
    subject: 'history',
    title: 'La Rivoluzione francese',
    daysAgo: 5,
    chats: [
      {
        title: 'Cause e date',
        lines: ['Quali sono le cause della Rivoluzione francese?', answer('french-revolution', 'it')],
      },
    ],
  },
  {
    subject: 'history',
    title: 'Il Risorgimento',
    daysAgo: 27,
    chats: [
      {
        title: 'Le date del Risorgimento',
        lines: [
          'Mi fai una linea del tempo del Risorgimento?',
          `Ecco le tappe che tornano sempre nelle verifiche:

| Anno | Evento |
|---|---|
| 1848 | Le rivolte in tutta Europa e la **prima guerra d'indipendenza** |
| 1859 | La seconda guerra d'indipendenza: la Lombardia |
| 1860 | Garibaldi e i **Mille** |
| 1861 | Nasce il Regno d'Italia |
| 1866 | Il Veneto |
| 1870 | Roma |

Un trucco: dal 1859 in poi, ogni pochi anni si aggiunge un pezzo della carta.`,
        ],
      },
    ],
  },
  {
    subject: 'custom-1757000000000-py3k',
    title: 'Binary search',
    daysAgo: 6,
    chats: [
      {
        title: 'Binary search in Python',
        lines: [
          'Show me binary search in Python',
          answer('python', 'en'),
          'My version never stops. Why?\n\nwhile first <= last:\n    middle = (first + last) // 2\n    if names[middle] < wanted:\n        first = middle',
          'Look at what happens when `first` and `last` are neighbours: `middle` is `first` again, and `first = middle` changes **nothing**.\n\n```python\nfirst = middle + 1  # the middle was looked at already\n```\n\nOne character, and it stops.',
        ],
      },
    ],
  },
  {
    subject: 'custom-1757000000000-py3k',
    title: 'Turtle graphics project',
    daysAgo: 22,
    chats: [
      {
        title: 'Drawing a star',
        lines: [
          'How do I draw a star with turtle?',
          'Five lines, and the same turn after each:\n\n```python\nfrom turtle import forward, right\n\nfor _ in range(5):\n    forward(200)\n    right(144)\n```\n\nWhy $144°$? The turtle turns around **twice** on its way: $\\frac{2 \\cdot 360°}{5} = 144°$. Try $\\frac{3 \\cdot 360°}{7}$ with seven lines.',
        ],
      },
    ],
  },
  {
    subject: QUICK_NOTES,
    title: 'A plan for the exam week',
    daysAgo: 0.4,
    chats: [
      {
        title: 'Exam week',
        lines: [
          'I have maths, physics and Italian in one week. Help!',
          "Then let none of them wait for the last evening. Take turns:\n\n- **Mon, Wed, Fri:** maths, 40 minutes of exercises\n- **Tue, Thu:** physics, one old test each\n- **Every evening:** ten minutes of canto V, aloud\n\nSay *make me a study plan* and I'll put it into your calendar.",
        ],
      },
    ],
  },
  {
    subject: QUICK_NOTES,
    title: 'Is zero an even number?',
    daysAgo: 7,
    pinned: true,
    chats: [
      {
        title: 'Zero',
        lines: [
          'Is zero an even number?',
          'Yes. A number is even when you can split it into two equal whole halves, and $0 = 0 + 0$.\n\nIt also fits between its neighbours: $-1$ and $1$ are odd, so the one in the middle has to be even.',
        ],
      },
    ],
  },
  {
    subject: QUICK_NOTES,
    title: 'Affect or effect?',
    daysAgo: 11,
    chats: [
      {
        title: 'Affect or effect?',
        lines: [
          "What's the difference between affect and effect?",
          '**Affect** is what something *does*, **effect** is what comes *out* of it.\n\n> Too little sleep **affects** your memory. The **effect** shows in the test.\n\nA is for action, E is for end.',
        ],
      },
    ],
  },
  {
    subject: 'history',
    title: 'Le guerre puniche',
    daysAgo: 30,
    trashedDaysAgo: 2,
    chats: [
      {
        title: 'Annibale',
        lines: [
          'Perché Annibale non attaccò Roma dopo Canne?',
          'Gli mancavano le macchine per un assedio, e sperava che gli alleati di Roma la lasciassero. Quasi nessuno lo fece.',
        ],
      },
    ],
  },
  {
    subject: 'biology',
    title: 'Blood groups',
    daysAgo: 40,
    trashedDaysAgo: 12,
    chats: [
      {
        title: 'Blood groups',
        lines: [
          'Who can give blood to everyone?',
          'Someone with group **0 negative**: their red cells carry none of the marks that others might react to.',
        ],
      },
    ],
  },
  {
    subject: QUICK_NOTES,
    title: 'Ideas for the school trip',
    daysAgo: 45,
    trashedDaysAgo: 26,
    chats: [
      {
        title: 'School trip',
        lines: [
          'Where could our class go for two days?',
          'Somewhere with a train station in the middle: Ravenna for the mosaics, or Trento for the mountains and a science museum.',
        ],
      },
    ],
  },
];
