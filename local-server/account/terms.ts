/** Terms of service as the main server sends them: a piece of HTML. */
export const terms = `
<h2>Terms of Service</h2>
<p>These terms are between you and Kestrova Limited. By creating an account you accept them.</p>
<h3>Your account</h3>
<p>Keep your password to yourself. You answer for what is done with your account. Under 16s need the consent of a parent or guardian.</p>
<h3>Coaching safely</h3>
<p>Drills and session plans are suggestions. Judge for yourself whether a practice suits your players, the ground and the weather.</p>
<h3>What you share</h3>
<p>Your plans, drawings and videos stay yours. What you share with others may be shown to them in Kestrova until you take it back.</p>
<ul>
  <li>Share only pictures and videos of people who agreed to it.</li>
  <li>Be fair in questions, answers and comments.</li>
</ul>
<h2>Privacy Policy</h2>
<p>We keep your name, e-mail address, country and role, and what you save in the app, to run the service. We do not sell them.</p>
<p>You may see, correct and delete your data at any time in your account settings.</p>
`;
