import type { AlertOptions } from '@ionic/angular';
import type { AlertController } from '@ionic/angular/alert-controller';

const OTHERS = ['cancel', 'backdrop'];

/**
 * Asks the user. Resolves to the key of the chosen answer, or to undefined for "Cancel" or a tap
 * outside the dialog.
 */
export async function ask<Answer extends string>(
  alerts: AlertController,
  question: Pick<AlertOptions, 'header' | 'subHeader' | 'message'>,
  answers: Record<Answer, string>,
): Promise<Answer | undefined> {
  const others = Object.entries<string>(answers).map(([role, text]) => ({ text, role }));
  const alert = await alerts.create({
    ...question,
    buttons: [{ text: 'Cancel', role: 'cancel' }, ...others],
  });
  await alert.present();
  const { role } = await alert.onDidDismiss();
  return role && !OTHERS.includes(role) ? (role as Answer) : undefined;
}
