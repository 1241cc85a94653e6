import { type Calls, Refusal } from '../calls';
import { fieldsOf, filledTextOf } from '../requestFields';
import { plotMany, plotOne } from './curves';
import { NotAnExpression } from './expression';
import { plotScene } from './scenes';

const MOST_CURVES = 4;
const LONGEST_TEXT = 2000;

export const plotCalls: Calls = {
  'POST /plot': ({ body }) => {
    const fields = fieldsOf(body);
    try {
      if (fields.scene !== undefined) return plotScene(filledTextOf(fields, 'scene', LONGEST_TEXT));
      if (fields.exprs === undefined) return plotOne(filledTextOf(fields, 'expr', LONGEST_TEXT));
      const texts = fields.exprs;
      if (!Array.isArray(texts) || texts.length < 2 || texts.length > MOST_CURVES) {
        throw new Refusal(422, `"exprs" holds 2 to ${MOST_CURVES} expressions.`);
      }
      return plotMany(texts.map(String));
    } catch (error) {
      if (error instanceof NotAnExpression) throw new Refusal(422, `This can't be drawn. ${error.message}`);
      throw error;
    }
  },
};
