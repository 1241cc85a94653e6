const table = `| value | result | remark |
|---|---|---|
| 1 | 4 | first |
| 2 | 9 | second |
| 3 | 16 | third |
`;

const code = `\`\`\`python
def solve(a, b, c):
    d = b * b - 4 * a * c
    return (-b + d ** 0.5) / (2 * a)
\`\`\`
`;

function step(index: number): string {
  const b = index + 1;
  return [
    `## Step ${b}: completing the square with ${b + 1}\n`,
    `A quadratic equation $ax^2 + ${b}x + c = 0$ always has **two solutions** when we count them with their multiplicity, and the quickest way to see *why* is to move everything that depends on $x_{${index}}$ to one side and to look at what is left. Students often forget the sign in front of the root, so read the line below twice before going on, and then try it with numbers of your own choosing.\n`,
    `$$x_{1,2} = \\frac{-${b} \\pm \\sqrt{${b * b} - 4ac}}{2a} + \\sum_{k=0}^{${index}} \\frac{(-1)^k}{k!}$$\n`,
    '- first put the terms in order, from the highest power to the lowest\n- then divide by the first coefficient, which must not be zero\n- finally add the square of half the middle coefficient to **both** sides\n',
    ...(index % 5 === 0 ? [table] : []),
    ...(index % 7 === 0 ? [code] : []),
    'So the discriminant decides: above zero there are two real solutions, at zero they fall together, below zero they leave the real line. Keep this picture in mind when you draw the parabola, because each crossing with the axis is one of the solutions you have just computed by hand.\n',
  ].join('\n');
}

/** An answer as long as they get: 20,000 characters with 60 formulas, lists, tables and code. */
export const longAnswer = (): string =>
  [
    '# The quadratic equation and its friends\n',
    ...Array.from({ length: 20 }, (_, index) => step(index)),
  ].join('\n');
