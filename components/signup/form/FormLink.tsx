import { Pressable, StyleSheet, Text } from 'react-native';
import { createAuthStyles } from '../authStyles';

interface FormLinkProps {
  /** Ends with a space. */
  question: string;
  answer: string;
  onPress: () => void;
}

/** The line under a form that leads to the other one: "New to Quolo? Create an account". */
export function FormLink({ question, answer, onPress }: FormLinkProps) {
  const styles = useStyles();
  return (
    <Pressable role="link" onPress={onPress} style={styles.link}>
      <Text style={styles.question}>
        {question}
        <Text style={styles.answer}>{answer}</Text>
      </Text>
    </Pressable>
  );
}

const useStyles = createAuthStyles((palette) =>
  StyleSheet.create({
    link: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    question: { fontSize: 15, lineHeight: 21, textAlign: 'center', color: palette.MODAL_SUBTEXT },
    answer: { fontWeight: '600', color: palette.ACCENT_INK },
  }),
);
